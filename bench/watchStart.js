// Runs in a page before its own scripts: holds the start of the player back until somebody begins it, and notes
// when the awaited character of the first line is drawn.
globalThis.noted = { awaited: '※', isReady: false, start: 0, line: 0, begin() {} };

/** Changes a global function when the page puts it in place. */
function wrap(name, change) {
  let changed;
  Object.defineProperty(globalThis, name, {
    configurable: true,
    get: () => changed,
    set: real => {
      changed = change(real);
    },
  });
}

wrap('startRun', start => (...size) => {
  noted.begin = () => {
    noted.start = performance.now();
    start(...size);
  };
  noted.isReady = true;
});

wrap('SAL_resetElement', reset => (element, content) => {
  if (content === noted.awaited) noted.line ||= performance.now();
  reset(element, content);
});
