// Who has the keyboard where one has just arrived, and what a screen reader says there.
#include <QAccessible>

#include "program/program.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace program_test {
namespace {

// Says what readers say: whatever the keyboard comes to, after the page or dialog around it, if one
// was not in that already. Of a tab they say no more than its own name.
class Reader {
 public:
  Reader() {
    QAccessible::setActive(true);
    reached().clear();
    before_ = QAccessible::installUpdateHandler([](QAccessibleEvent* event) {
      if (event->type() == QAccessible::Focus && event->object()) reached() += event->object();
    });
  }
  ~Reader() { QAccessible::installUpdateHandler(before_); }

  // Names may come after the keyboard.
  QStringList said() const {
    QStringList said;
    QList<QObject*> known;
    for (const auto& object : reached()) {
      const auto* const item = qobject_cast<QQuickItem*>(object);
      if (!item || !item->isVisible()) continue;
      QList<QObject*> around;
      QStringList names;
      const auto* const itself = QAccessible::queryAccessibleInterface(object);
      const bool isTab = itself && itself->role() == QAccessible::PageTab;
      for (auto* at = QAccessible::queryAccessibleInterface(object); at; at = at->parent()) {
        const bool isPlace = at->role() == QAccessible::Pane || at->role() == QAccessible::Dialog;
        if (!isPlace && at->object() != object) continue;
        around += at->object();
        if (isTab && at->object() != object) continue;
        if (const QString name = at->text(QAccessible::Name); !known.contains(at->object()))
          names.prepend(name);
      }
      known = around;
      names.removeAll(QString());
      said += names;
    }
    return said;
  }

 private:
  static QList<QPointer<QObject>>& reached() {
    static QList<QPointer<QObject>> objects;
    return objects;
  }
  QAccessible::UpdateHandler before_ = nullptr;
};

struct Arrival {
  QString location;
  QStringList said;
};

void expectSaid(const Program& program, const QList<Arrival>& arrivals) {
  for (const auto& [location, said] : arrivals) {
    SCOPED_TRACE(location.toStdString());
    const Reader reader;
    program.go(location);
    EXPECT_TRUE(waitUntil([&] { return reader.said() == said; }))
        << reader.said().join(u" | "_s).toStdString();
    testing_kit::rest();
    EXPECT_EQ(reader.said(), said) << "no more than once";
  }
}

TEST(Keyboard, ArrivesInEveryPageWhichSaysItsName) {
  const Program program;
  // It begins with looking up who was signed in; until then nobody can sign in.
  ASSERT_TRUE(program.arrivesAt(u"/login"_s));
  expectSaid(program, {{u"/landing"_s, {u"Palvora"_s, u"Join a Meeting"_s}},
                       {u"/login"_s, {u"Sign in"_s, u"Email"_s}},
                       {u"/download"_s, {u"Download Palvora"_s}},
                       {u"/register"_s, {u"Create Account"_s, u"Name"_s}},
                       {u"/forgot-password"_s, {u"Forgot Password?"_s, u"Email"_s}},
                       {u"/guest-join"_s, {u"Join Meeting"_s, u"Meeting ID or Link"_s}},
                       {u"/join-by-code"_s, {u"Scan Meeting QR Code"_s, u"Close"_s}}});
  program.signIn(u"admin@example.com"_s);
  expectSaid(program, {{u"/meetings"_s, {u"Meetings"_s}},
                       {u"/home"_s, {u"Home"_s}},
                       {u"/profile/contacts"_s, {u"Contacts"_s}},
                       {u"/recent-meetings"_s, {u"Recent Meetings"_s}},
                       {u"/reports"_s, {u"Report"_s}},
                       {u"/settings"_s, {u"Settings"_s}},
                       {u"/profile"_s, {u"Profile"_s}},
                       {u"/meetings/7311400025"_s, {u"Meeting Details"_s}},
                       {u"/room/7311400025/preview"_s, {u"Audio & Video Settings"_s}}});
}

}  // namespace
}  // namespace program_test
