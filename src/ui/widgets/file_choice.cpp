#include "ui/widgets/file_choice.h"

#include <QApplication>
#include <QHeaderView>
#include <QLibraryInfo>
#include <QListView>
#include <QPushButton>
#include <QScreen>
#include <QThread>
#include <QTranslator>
#include <QTreeView>
#include <QWindow>

#include "l10n/localization.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// Qt's own words, where it has them.
void speak(const QString& language) {
  static QTranslator words;
  QCoreApplication::removeTranslator(&words);
  const QString folder = QLibraryInfo::path(QLibraryInfo::TranslationsPath);
  if (words.load(QLocale(language), u"qtbase"_s, u"_"_s, folder))
    QCoreApplication::installTranslator(&words);
}

// Besides those that the user has put there himself.
QList<QUrl> withUsualPlaces(QList<QUrl> places) {
  using Places = QStandardPaths;
  const auto add = [&](const QString& folder) {
    const auto url = QUrl::fromLocalFile(folder);
    if (!places.contains(url)) places += url;
  };
  for (const auto place : {Places::HomeLocation, Places::DesktopLocation, Places::DocumentsLocation,
                           Places::DownloadLocation, Places::PicturesLocation})
    add(Places::writableLocation(place));
  // Memory sticks and cards.
  const QString user = qEnvironmentVariable("USER");
  for (const QString& folder : {u"/media/"_s + user, u"/run/media/"_s + user})
    for (const QString& name : QDir(folder).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
      if (!user.isEmpty()) add(folder + u'/' + name);
  return places;
}

// Qt cuts names of places, sizes and dates though there is room for them. Arabic words would run
// into the edges of buttons that have icons.
void showInFull(QFileDialog& dialog) {
  for (auto* const button : dialog.findChildren<QPushButton*>()) button->setIcon({});
  auto* const places = dialog.findChild<QListView*>(u"sidebar"_s);
  const int frame = 2 * places->frameWidth();
  places->setMinimumWidth(std::min(places->sizeHintForColumn(0) + frame, dialog.width() / 4));
  auto* const columns = dialog.findChild<QTreeView*>(u"treeView"_s)->header();
  const int letter = dialog.fontMetrics().averageCharWidth();
  for (const auto [column, letters] : {std::pair(1, 10), {2, 13}, {3, 15}})
    columns->resizeSection(column, std::max(columns->sectionSizeHint(column), letters * letter));
  columns->setSectionResizeMode(0, QHeaderView::Stretch);
}

// Qt also marks a file whose name stands in that of a chosen one, in quotation marks.
QList<QUrl> chosenIn(const QFileDialog& dialog) {
  auto files = dialog.selectedUrls();
  QString quoting;
  for (const auto& file : std::as_const(files))
    if (const QString name = file.fileName(); name.contains(u'"')) quoting += name + u'/';
  files.removeIf([&](const QUrl& file) { return quoting.contains(u'"' + file.fileName() + u'"'); });
  return files;
}

}  // namespace

// Nobody would take the choice of a page that is left, and a question of the page would lie below
// this window, unseen, and hold up everything.
FileChoice::FileChoice() {
  connect(&Modals::instance(), &Modals::pageLeft, this, &FileChoice::close);
  connect(&Modals::instance(), &Modals::requested, this, &FileChoice::close);
  connect(&Modals::instance(), &Modals::cameUnasked, this, &FileChoice::close);
}

void FileChoice::open(const QQuickItem* page) {
  close();
  speak(l10n::Localization::instance().language());
  // Qt's own icons: a dark desktop's are white on white, and are searched for again for each file.
  QIcon::setThemeSearchPaths({u":/none"_s});
  QIcon::setThemeName(u"none"_s);
  dialog_ = new QFileDialog(nullptr, title_);
  dialog_->setAttribute(Qt::WA_DeleteOnClose);
  using Dialog = QFileDialog;
  dialog_->setOptions(Dialog::DontUseNativeDialog | Dialog::ReadOnly |
                      Dialog::HideNameFilterDetails);
  // On some desktops a click on a file would choose it already.
  dialog_->setStyleSheet(u"QAbstractItemView { activate-on-singleclick: 0 }"_s);
  dialog_->setFileMode(several_ ? Dialog::ExistingFiles : Dialog::ExistingFile);
  // Qt keeps them for the file windows of all its programs.
  const auto before = dialog_->sidebarUrls();
  dialog_->setSidebarUrls(withUsualPlaces(before));
  connect(dialog_, &QDialog::finished, dialog_,
          [dialog = dialog_.data(), before] { dialog->setSidebarUrls(before); });
  if (!filter_.isEmpty()) dialog_->setNameFilter(filter_);
  if (!folder_.isEmpty()) dialog_->setDirectoryUrl(folder_);
  connect(dialog_, &QDialog::accepted, this,
          [this] { Q_EMIT chosen(chosenIn(*std::exchange(dialog_, nullptr))); });
  dialog_->winId();  // makes its window
  dialog_->windowHandle()->setTransientParent(page->window());
  const QSize room = page->window()->screen()->availableSize() - QSize(20, 50);
  dialog_->resize(QSize(860, 520).boundedTo(room));
  showInFull(*dialog_);
  // The page can be used meanwhile: somebody in a meeting may have to mute himself.
  dialog_->show();
}

void FileChoice::close() {
  if (!dialog_) return;
  auto* const dialog = std::exchange(dialog_, nullptr).data();
  dialog->disconnect(this);
  // In the middle of a question or a menu of its own, which it must outlive, it stays, unseen.
  dialog->setAttribute(Qt::WA_DeleteOnClose, QThread::currentThread()->loopLevel() <= 1);
  if (auto* const menu = QApplication::activePopupWidget()) menu->close();
  for (auto* const question : dialog->findChildren<QDialog*>()) question->reject();
  dialog->reject();
}

}  // namespace ui
