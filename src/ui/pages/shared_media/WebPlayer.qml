import QtQuick
import QtWebChannel
import QtWebEngine
import Palvora.Pages.SharedMedia
import Palvora.Theme

// The service's player page. It says what it does through "YtBridge", and takes commands as scripts.
WebEngineView {
    id: view

    required property WebVideoModel video

    // Viewers watch; a press on the picture would stop it for them.
    enabled: video.isController
    backgroundColor: Theme.film
    settings.playbackRequiresUserGesture: false
    settings.showScrollBars: false
    settings.localContentCanAccessFileUrls: false
    settings.javascriptCanOpenWindows: false
    settings.fullScreenSupportEnabled: true

    webChannel: WebChannel {
        registeredObjects: [bridge]
    }
    QtObject {
        id: bridge
        WebChannel.id: "bridge"
        function postMessage(event: string) {
            view.video.receive(event);
        }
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
            // The same video from the beginning has the same address.
            if (view.url.toString() === view.video.page.toString())
                view.reload();
            else
                view.url = view.video.page;
        }
        function onScriptWanted(script) {
            view.runJavaScript(script);
        }
    }
    Component.onCompleted: {
        // Shared by all players; keeps what people chose on the video site.
        profile.storageName = "video";
        profile.offTheRecord = false;
        userScripts.collection = [{
            name: "channel",
            sourceUrl: "qrc:///qtwebchannel/qwebchannel.js",
            injectionPoint: WebEngineScript.DocumentCreation,
            worldId: WebEngineScript.MainWorld
        }, {
            name: "bridge",
            sourceCode: `(() => {
                const open = new Promise(resolve =>
                    new QWebChannel(qt.webChannelTransport, channel => resolve(channel.objects.bridge)));
                window.YtBridge = {
                    postMessage(event) {
                        open.then(bridge => bridge.postMessage(String(event))).catch(() => {});
                    }
                };
            })();`,
            injectionPoint: WebEngineScript.DocumentCreation,
            worldId: WebEngineScript.MainWorld
        }];
        url = video.page;
    }
}
