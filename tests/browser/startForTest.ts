import { settings } from '../../platform/settings';

/** `npm start`, but for what readers keep: that lies where the test wants it. */
settings.stateFile = process.env.TEST_STATE!;
await import('../../scripts/start');
