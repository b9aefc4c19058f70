/** PixiJS reads the browser's name while it loads, so this must come before it. Node knows one from version 21 on. */
globalThis.navigator ??= { userAgent: 'Node' } as Navigator;

export {};
