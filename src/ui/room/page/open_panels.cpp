#include "open_panels.h"

using namespace Qt::StringLiterals;
using providers::RoomPanel;
using providers::SettingsSection;

namespace ui {
namespace {

QString componentOf(RoomPanel panel) {
  switch (panel) {
    case RoomPanel::participants:
      return u"RoomPanels/ParticipantsPanel"_s;
    case RoomPanel::meetingInfo:
      return u"RoomPanels/MeetingInfoPanel"_s;
    case RoomPanel::meetingOptions:
      return u"RoomPanels/MeetingOptionPanel"_s;
    case RoomPanel::chat:
      return u"Chat/ChatPanel"_s;
    case RoomPanel::settings:
      return u"RoomPanels/SettingsPanel"_s;
  }
  return {};
}

QString wordOf(SettingsSection section) {
  switch (section) {
    case SettingsSection::video:
      return u"video"_s;
    case SettingsSection::audio:
      return u"audio"_s;
    case SettingsSection::screenShare:
      return u"screenShare"_s;
    case SettingsSection::none:
      break;
  }
  return {};
}

QVariantMap wishOf(const QString& what, int number) {
  return {{u"what"_s, what}, {u"number"_s, number}};
}

}  // namespace

QUrl partOfProgram(const QString& name) {
  return QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/"_s + name + u".qml"_s);
}

OpenPanels::List::Value OpenPanels::key() {
  return [](const Row& row) { return QVariant(row.panel); };
}

QList<OpenPanels::List::Column> OpenPanels::columns() {
  return {{"panel", [](const Row& row) { return QVariant(row.panel); }},
          {"source", [](const Row& row) { return QVariant(row.source); }},
          {"inputs", [](const Row& row) { return QVariant(row.inputs); }}};
}

void OpenPanels::show(const providers::RoomView& view, const QString& meetingId, bool isHost) {
  const auto rowsOf = [&](const QList<RoomPanel>& panels) {
    QList<Row> rows;
    for (const RoomPanel panel : panels) {
      if (panel == RoomPanel::meetingOptions && !isHost) continue;
      QVariantMap inputs{{u"meetingId"_s, meetingId}};
      if (panel == RoomPanel::chat)
        inputs[u"wish"_s] = wishOf(view.chatPeerId.what, view.chatPeerId.number);
      if (panel == RoomPanel::settings)
        inputs[u"wish"_s] = wishOf(wordOf(view.settingsSection.what), view.settingsSection.number);
      rows += Row{static_cast<int>(panel), partOfProgram(componentOf(panel)), inputs};
    }
    return rows;
  };
  docked_.setRows(rowsOf(view.beside()));
  sheet_.setRows(rowsOf(view.sheet ? QList{*view.sheet} : QList<RoomPanel>()));
}

}  // namespace ui
