#include "ui/widgets/file_choice.h"

#include <mntent.h>

#include <future>
#include <thread>

#include <QApplication>
#include <QFileIconProvider>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLibraryInfo>
#include <QLineEdit>
#include <QListView>
#include <QMimeDatabase>
#include <QPushButton>
#include <QScreen>
#include <QSettings>
#include <QThread>
#include <QTranslator>
#include <QTreeView>
#include <QWindow>

#include "l10n/localization.h"
#include "platform/folders.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

// Qt's own words, where it has them.
void speak(const QString& language) {
  static QTranslator words;
  static QString spoken;
  // Windows that still read a folder would look at all their files again.
  if (std::exchange(spoken, language) == language) return;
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

// The computer itself has none.
QString pathOf(const QUrl& place) { return QDir::root().absoluteFilePath(place.toLocalFile()); }

// Those that answer at once. Qt asks them all on this thread, and the program would stand still for
// a network drive that has gone. Its list of a folder waits for every drive and link in there, too.
QList<QUrl> thatAnswer(const QList<QUrl>& folders) {
  QStringList drives;
  if (FILE* const table = setmntent("/proc/self/mounts", "r")) {
    while (const mntent* drive = getmntent(table)) drives += QFile::decodeName(drive->mnt_dir);
    endmntent(table);
  }
  std::vector<std::future<bool>> answers;
  for (const QUrl& place : folders) {
    std::packaged_task<bool()> ask([drives, folder = QDir(pathOf(place))] {
      const QString path = folder.canonicalPath();
      // exists() does not always ask the drive.
      for (const QString& drive : drives)
        if (QFileInfo info(drive); info.path() == path) info.stat();
      // This looks where the links lead.
      folder.entryList(QDir::Dirs | QDir::Hidden, QDir::Unsorted);
      return folder.exists();
    });
    answers.push_back(ask.get_future());
    std::thread(std::move(ask)).detach();
  }
  const auto end = std::chrono::steady_clock::now() + 300ms;
  QList<QUrl> there;
  for (qsizetype i = 0; i < folders.size(); ++i)
    if (answers[i].wait_until(end) == std::future_status::ready && answers[i].get())
      there += folders[i];
  return there;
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

// The user's own, which Qt keeps for the file windows of all its programs.
QList<QUrl> keptPlaces() {
  const QString folder = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
  const QSettings shared(folder + u"/QtProject.conf"_s, QSettings::IniFormat);
  return QUrl::fromStringList(shared.value(u"FileDialog/shortcuts"_s, u"file:"_s).toStringList());
}

// Tells what a file is by its name. Qt would look into each one, on this thread.
class Kinds : public QObject, public QFileIconProvider {
 public:
  using QFileIconProvider::icon;
  using QObject::QObject;

  QIcon icon(const QFileInfo& file) const override { return icon(file.isDir() ? Folder : File); }
  QString type(const QFileInfo& file) const override {
    if (file.isDir()) return QFileIconProvider::type(file);
    return QMimeDatabase()
        .mimeTypeForFile(file.fileName(), QMimeDatabase::MatchExtension)
        .comment();
  }
};

// The end of the window waits for the folder that Qt reads, and the program with it. So the window
// stays, unseen, until Qt has read one more, which always answers.
void leave(QFileDialog& dialog) {
  // On X11 the program in which he has looked up a name may get the keyboard now, unheard by Qt.
  auto* const page = dialog.windowHandle()->transientParent();
  const bool isActive = QGuiApplication::applicationState() == Qt::ApplicationActive;
  const bool isLost = isActive && !QGuiApplication::focusWindow();
  if (page && isLost && QGuiApplication::platformName() == "xcb"_L1) page->requestActivate();
  // Qt would go on offering names, above the page.
  dialog.findChild<QLineEdit*>(u"fileNameEdit"_s)->setCompleter(nullptr);
  // Otherwise Qt would ask these for the next window.
  dialog.setSidebarUrls({});
  dialog.setDirectory(QString());
  const QString last = u"/proc/self/task"_s;
  auto* const files = dialog.findChild<QFileSystemModel*>();
  QObject::connect(files, &QFileSystemModel::directoryLoaded, &dialog,
                   [&dialog, last](const QString& folder) {
                     // It must outlive a question or a menu of its own, and then stays.
                     if (folder == last && QThread::currentThread()->loopLevel() <= 1)
                       dialog.deleteLater();
                   });
  files->fetchMore(files->index(last));
}

}  // namespace

// Nobody would take the choice of a page that is left, and a question of the page would lie below
// this window, unseen, and hold up everything.
FileChoice::FileChoice() {
  connect(&Modals::instance(), &Modals::pageLeft, this, &FileChoice::close);
  connect(&Modals::instance(), &Modals::requested, this, &FileChoice::close);
  connect(&Modals::instance(), &Modals::cameUnasked, this, &FileChoice::close);
  // Some task bars lead whoever comes back from another program to the page below this window,
  // where he would write on to everybody.
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
          [this](Qt::ApplicationState state) {
            if (dialog_ && state == Qt::ApplicationActive) used_->requestActivate();
          });
}

void FileChoice::open(const QQuickItem* page) {
  close();
  speak(l10n::Localization::instance().language());
  // Qt's own icons: a dark desktop's are white on white, and are searched for again for each file.
  QIcon::setThemeSearchPaths({u":/none"_s});
  QIcon::setThemeName(u"none"_s);
  // Qt would ask these places now. So this program only reads them, and has settings of its own.
  const auto kept = keptPlaces();
  QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, platform::configFolder());
  const QSettings own(QSettings::UserScope, u"QtProject"_s);
  const auto last = QUrl::fromLocalFile(own.value(u"lastFolder"_s, QDir::homePath()).toString());
  const auto there = thatAnswer(withUsualPlaces({folder_.isEmpty() ? last : folder_}) + kept);
  dialog_ = new QFileDialog(nullptr, title_, pathOf(there.value(0)));
  using Dialog = QFileDialog;
  dialog_->setOptions(Dialog::DontUseNativeDialog | Dialog::ReadOnly |
                      Dialog::HideNameFilterDetails);
  dialog_->setIconProvider(new Kinds(dialog_));
  // On some desktops a click on a file would choose it already.
  dialog_->setStyleSheet(u"QAbstractItemView { activate-on-singleclick: 0 }"_s);
  dialog_->setFileMode(several_ ? Dialog::ExistingFiles : Dialog::ExistingFile);
  auto places = withUsualPlaces(kept);
  places.removeIf([&](const QUrl& place) { return !there.contains(place); });
  dialog_->setSidebarUrls(places);
  connect(
      dialog_, &QDialog::finished, dialog_, [dialog = dialog_.data()] { leave(*dialog); },
      Qt::SingleShotConnection);
  if (!filter_.isEmpty()) dialog_->setNameFilter(filter_);
  connect(dialog_, &QDialog::accepted, this, [this] {
    const auto files = chosenIn(*std::exchange(dialog_, nullptr));
    QSettings(QSettings::UserScope, u"QtProject"_s)
        .setValue(u"lastFolder"_s, QFileInfo(files.value(0).toLocalFile()).path());
    Q_EMIT chosen(files);
  });
  dialog_->winId();  // makes its window
  dialog_->windowHandle()->setTransientParent(page->window());
  const QSize room = page->window()->screen()->availableSize() - QSize(20, 50);
  dialog_->resize(QSize(860, 520).boundedTo(room));
  showInFull(*dialog_);
  used_ = dialog_->windowHandle();
  for (QWindow* const one : {used_, static_cast<QWindow*>(page->window())})
    one->installEventFilter(this);
  // The page can be used meanwhile: somebody in a meeting may have to mute himself.
  dialog_->show();
}

bool FileChoice::eventFilter(QObject* window, QEvent* event) {
  const bool isPress =
      event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin;
  if (dialog_ && isPress) {
    used_ = static_cast<QWindow*>(window);
    used_->requestActivate();
  }
  return false;
}

void FileChoice::close() {
  if (!dialog_) return;
  auto* const dialog = std::exchange(dialog_, nullptr).data();
  dialog->disconnect(this);
  if (auto* const menu = QApplication::activePopupWidget()) menu->close();
  for (auto* const question : dialog->findChildren<QDialog*>()) question->reject();
  dialog->reject();
}

}  // namespace ui
