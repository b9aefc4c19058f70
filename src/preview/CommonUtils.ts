const IOS_BROWSER = /\(i[^;]+;( U;)? CPU.+Mac OS X/;

/** Quick tests of what the player runs in. */
export const CommonUtils = {
  /** Inside the iOS app. */
  isIOSBox(): boolean {
    return windowInfo.plat === 'ios';
  },

  /** Inside the Android app, which is also what a host is that doesn't say. */
  isAndroidBox(): boolean {
    return windowInfo.plat === 'android';
  },

  /** By the web view's own description. */
  isIOS(): boolean {
    return IOS_BROWSER.test(userAgent());
  },

  /** By the web view's own description; a host without one is taken for Android. */
  isAndroid(): boolean {
    const agent = userAgent();
    return !agent || agent.includes('Android') || agent.includes('Adr');
  },
};

function userAgent(): string {
  return globalThis.navigator?.userAgent ?? '';
}
