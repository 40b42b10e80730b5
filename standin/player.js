// The page that plays a shared video inside the program. In place of the video site's player it has a
// film of its own, which knows some videos that cannot be played.
import { randomUUID } from 'node:crypto';
import { Content } from './http.js';

// The last letters of a video's id say what is wrong with it.
const refusals = { GONE: 100, OWNR: 150, DUMB: 'silent' };

// Each page asks for a film of its own: two that share a browser's cache would wait for each other.
export function playerPage({ v = '', start, controls, mute }) {
  const film = {
    start: Number(start) || 0, controls: controls === '1', muted: mute === '1',
    refusal: refusals[v.slice(-4)] ?? null,
  };
  return new Content(
    `<!doctype html><meta charset="utf-8"><title>Player</title>
<style>html, body { margin: 0; height: 100%; background: #000 } video { width: 100%; height: 100% }</style>
<video src="/files/film.webm?${randomUUID()}" playsinline></video>
<script>(${play})(${JSON.stringify(film)})</script>`,
    'text/html; charset=utf-8',
  );
}

// Runs in the page.
/* eslint-env browser */
function play(film) {
  const video = document.querySelector('video');
  if (film.refusal === 'silent') return;
  const tell = (event, info) => window.YtBridge?.postMessage(JSON.stringify({ event, info }));
  if (film.refusal) {
    tell('onError', film.refusal);
    return;
  }
  let state = -1;
  const become = next => {
    if (next === state) return;
    state = next;
    tell('onStateChange', state);
  };
  const commands = {
    playVideo: () => video.play(),
    pauseVideo: () => video.pause(),
    seekTo(seconds) {
      video.currentTime = seconds;
    },
    mute() {
      video.muted = true;
    },
    unMute() {
      video.muted = false;
    },
    listening: () => tell('onStateChange', state),
  };
  window.ytCommand = (name, args) => commands[name]?.(...args);
  Object.assign(video, {
    controls: film.controls, muted: film.muted, currentTime: film.start,
    onplaying: () => become(1), onpause: () => become(video.ended ? 0 : 2),
    onwaiting: () => become(3), onended: () => become(0),
    // On a busy machine the browser's decoder gives up now and then, and then says that it was paused.
    onerror() {
      const at = video.currentTime;
      video.load();
      video.currentTime = at;
      if (state === 2 || state === 0) return;
      become(3);
      video.play().catch(() => {});
    },
    // A short wait may end without a word.
    ontimeupdate: () =>
      state === 3 && !video.paused && !video.seeking && video.readyState > 2 && become(1),
  });
  setInterval(
    () => tell('infoDelivery', { currentTime: video.currentTime, playerState: state }), 250,
  );
  video.play().catch(() => {});
}
