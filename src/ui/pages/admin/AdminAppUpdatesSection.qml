import Palvora.Pages.Admin
import Palvora.Texts

// Which versions of the program are offered, and which are too old.
AdminTextsForm {
    intro: Texts.adminAppUpdatesIntro
    settings: AppUpdatesModel {}
}
