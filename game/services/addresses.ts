/** Outside a page the local platform is looked for at its usual address. */
const LOCAL_PLATFORM = 'localhost:8080';

/** The local platform serves the page as well. */
const own = globalThis.location?.host || LOCAL_PLATFORM;

/**
 * Where the player finds its services; another platform's record takes its place here. No address has a scheme: players
 * put the page's own before them.
 */
export const services = {
  /** Hosts, without a closing "/". */
  gamePlatform: own,
  testGamePlatform: own,
  webLog: own,
  api: own,
  mainSite: own,
  cloud: own,
  /** Below its "/pelora/title" lie the covers of works. */
  covers: `${own}/resource`,

  /** Addresses of folders, with a closing "/". */
  mobileFiles: `${own}/resource/`,
  webFiles: `${own}/resource/`,
  testFiles: `${own}/resource/`,
  /** The player's own pictures. */
  pictures: `${own}/engine/`,
  /** Voices that are recorded apart from the works. */
  voices: `${own}/resource/voices/`,

  /** Ends what the signature of a cloud save is made of: 18 characters, which only players and the platform know. */
  signingText: 'local-signing-text',
};
