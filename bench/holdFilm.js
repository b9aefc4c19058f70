// Runs in a page before its own scripts: once the film is stopped, frames come when they are asked for.

/** A little more than a frame takes, in milliseconds. */
const FRAME = 17;

const realNow = performance.now.bind(performance);
const request = requestAnimationFrame.bind(globalThis);
const look = document.createElement('canvas').getContext('2d', { willReadFrequently: true });
let isStopped = false;
let ahead = 0;
let waiting = [];

performance.now = () => realNow() + ahead;
globalThis.requestAnimationFrame = callback => (isStopped ? waiting.push(callback) : request(callback));

/** A browser only notes down what it's told to draw until somebody looks. */
function finish() {
  look.drawImage(document.querySelector('canvas'), 0, 0, 1, 1);
  look.getImageData(0, 0, 1, 1);
}

globalThis.film = {
  stop() {
    isStopped = true;
  },
  /** Runs so many frames; answers how long they took, in milliseconds. */
  time(frames) {
    finish();
    const start = realNow();
    for (let frame = 0; frame < frames; frame++) {
      ahead += FRAME;
      const due = waiting;
      waiting = [];
      for (const callback of due) callback(performance.now());
    }
    finish();
    return realNow() - start;
  },
};
