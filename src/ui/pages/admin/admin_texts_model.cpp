#include "admin_texts_model.h"

#include "providers/admin/admin.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using SettingTexts = l10n::AppLocalizations;

bool isSecret(const QString& name) {
  return std::ranges::any_of(
      std::array{u"password", u"secret", u"token", u"apikey", u"api_key", u"privatekey"},
      [&](const char16_t* word) { return name.contains(QStringView(word), Qt::CaseInsensitive); });
}

const std::pair<QString, QString> platforms[] = {{u"android"_s, u"Android"_s},
                                                 {u"ios"_s, u"iOS"_s},
                                                 {u"macos"_s, u"macOS"_s},
                                                 {u"linux"_s, u"Linux"_s},
                                                 {u"windows"_s, u"Windows"_s}};
const struct {
  QString name;
  Message label;
  Message note;
} updateTexts[] = {
    {u"latestVersion"_s, &SettingTexts::adminAppUpdateLatest, nullptr},
    {u"minSupportedVersion"_s, &SettingTexts::adminAppUpdateMin,
     &SettingTexts::adminAppUpdateMinHint},
    {u"downloadUrl"_s, &SettingTexts::adminAppUpdateUrl, nullptr},
};

kit::Task<data::PlatformMap> updateSettings(std::shared_ptr<data::AdminRepository> admin,
                                            data::TextMap changes) {
  const auto settings = co_await admin->updateSettings(changes);
  co_return data::PlatformMap{{QString(), settings}};
}

}  // namespace

AdminTextsModel::AdminTextsModel()
    : fields_([](const Field& field) { return QString(field.group + u'/' + field.name); },
              {{"heading", &Field::heading},
               {"label",
                [](const Field& field) { return field.label ? shown(field.label) : field.name; }},
               {"note", [](const Field& field) { return shown(field.note); }},
               {"text", &Field::text},
               {"secret", &Field::secret}}) {}

void AdminTextsModel::showTexts(const kit::Readable<kit::AsyncValue<Values>>& provider) {
  showList<Values>(provider, [this](const Values& loaded) {
    // What was saved since stays when it cannot be loaded again.
    if (loaded != loaded_) values_ = loaded_ = loaded;
    fill();
  });
}

void AdminTextsModel::fill() {
  unsaved_.setThere(edited());
  auto fields = fieldsFor(values_);
  for (auto& field : fields)
    field.text = edits_.value({field.group, field.name},
                              field.secret ? QString() : values_[field.group][field.name]);
  fields_.setRows(fields);
}

void AdminTextsModel::edit(int field, const QString& text) {
  const Field& edited = fields_.rows()[field];
  const std::pair place(edited.group, edited.name);
  const QString before = edited.secret ? QString() : values_[edited.group][edited.name];
  if (text == before)
    edits_.remove(place);
  else
    edits_[place] = text;
  fill();
  Q_EMIT changed();
}

void AdminTextsModel::save() {
  if (!busy() && edited()) act({.call = [this] { return sendEdits(); }, .done = shown(saved())});
}

kit::Task<> AdminTextsModel::sendEdits() {
  const auto open = life();
  const auto sent = edits_;
  Values edits;
  for (auto it = sent.begin(); it != sent.end(); ++it)
    edits[it.key().first][it.key().second] =
        isSecret(it.key().second) ? it.value() : it.value().trimmed();
  const Values now = co_await send(values_, edits);
  if (!open) co_return;
  values_ = now;
  // What was typed meanwhile is not saved yet.
  edits_.removeIf([&](const auto& it) { return sent.value(it.key()) == it.value(); });
  fill();
}

// --- The platform's settings, whatever it has ---

void SystemSettingsModel::ask() { showTexts(providers::platformSettingsProvider); }

QList<AdminTextsModel::Field> SystemSettingsModel::fieldsFor(const Values& values) const {
  QList<Field> fields;
  for (const auto& name : values.value(QString()).keys()) {
    const bool secret = isSecret(name);
    fields += Field{.name = name,
                    .note = secret ? &SettingTexts::adminSecretRotateHint : nullptr,
                    .secret = secret};
  }
  return fields;
}

kit::Task<data::PlatformMap> SystemSettingsModel::send(const Values&, const Values& edits) {
  return updateSettings(container().read(data::adminRepositoryProvider), edits.value(QString()));
}

Message SystemSettingsModel::saved() const { return &SettingTexts::adminSettingsSaved; }

// --- Which versions of the program are offered, and which are refused ---

void AppUpdatesModel::ask() { showTexts(providers::appUpdatesProvider); }

QList<AdminTextsModel::Field> AppUpdatesModel::fieldsFor(const Values&) const {
  QList<Field> fields;
  for (const auto& [platform, title] : platforms)
    for (const auto& text : updateTexts)
      fields += Field{.group = platform,
                      .name = text.name,
                      .heading = &text == updateTexts ? title : QString(),
                      .label = text.label,
                      .note = text.note};
  return fields;
}

kit::Task<data::PlatformMap> AppUpdatesModel::send(const Values& values, const Values& edits) {
  // A platform is sent whole.
  Values all = values;
  for (const auto& [platform, title] : platforms)
    for (const auto& text : updateTexts)
      all[platform][text.name] = edits.value(platform).value(text.name, all[platform][text.name]);
  return container().read(data::adminRepositoryProvider)->updateAppUpdates(all);
}

Message AppUpdatesModel::saved() const { return &SettingTexts::adminAppUpdatesSaved; }

}  // namespace ui
