import QtQuick
import QtWebEngine
import Palvora.Pages.SharedMedia
import Palvora.Theme

// The service's player page. It says what it does through "YtBridge", and takes commands as scripts.
WebEngineView {
    id: view

    required property WebVideoModel video
    // Begins what the present page says. A former one, which may still talk, and the frames inside do
    // not know it.
    property string key
    // What came in place of the page, like a gateway's answer, is nothing to watch.
    property bool isStray: false

    function openPage() {
        key = `${Math.random()} `;
        userScripts.collection = [{
            name: "bridge",
            sourceCode: `window.YtBridge = { postMessage: event => console.info("${key}" + event) };`,
            injectionPoint: WebEngineScript.DocumentCreation,
            worldId: WebEngineScript.MainWorld
        }];
        // The same video from the beginning has the same address.
        if (url.toString() === video.page.toString())
            reload();
        else
            url = video.page;
    }

    // Viewers watch; a press on the picture would stop it for them.
    enabled: video.isController
    backgroundColor: Theme.film
    opacity: isStray ? 0 : 1
    settings.errorPageEnabled: false
    settings.playbackRequiresUserGesture: false
    settings.showScrollBars: false
    settings.localContentCanAccessFileUrls: false
    settings.javascriptCanOpenWindows: false
    settings.fullScreenSupportEnabled: true

    onLoadingChanged: loading => {
        if (loading.status === WebEngineView.LoadStartedStatus)
            return;
        isStray = loading.status === WebEngineView.LoadFailedStatus;
        if (isStray)
            video.loadAgain();
    }
    onJavaScriptConsoleMessage: (level, message) => {
        if (message.startsWith(key))
            video.receive(message.slice(key.length));
    }
    onContextMenuRequested: request => request.accepted = !video.isController
    onNavigationRequested: request => {
        if (!video.mayLoad(request.url, request.isMainFrame))
            request.action = WebEngineNavigationRequest.IgnoreRequest;
    }
    onNewWindowRequested: request => {
        if (request.userInitiated)
            video.openOutside(request.requestedUrl);
    }
    onFeaturePermissionRequested: (origin, feature) => grantFeaturePermission(origin, feature, false)
    onJavaScriptDialogRequested: request => {
        request.accepted = true;
        request.dialogReject();
    }
    onFileDialogRequested: request => {
        request.accepted = true;
        request.dialogReject();
    }
    // The stage fills the screen; the page stays as it is in it.
    onFullScreenRequested: request => {
        request.reject();
        video.fullscreenPressed();
    }
    onRenderProcessTerminated: video.giveUp()

    Connections {
        target: view.video
        function onPageChanged() {
            view.openPage();
        }
        function onScriptWanted(script) {
            view.runJavaScript(script);
        }
    }
    Component.onCompleted: {
        // Shared by all players; keeps what people chose on the video site.
        profile.storageName = "video";
        profile.offTheRecord = false;
        if (video.page.toString() !== "")
            openPage();
    }
}
