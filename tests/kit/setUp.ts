/*
 * Runs clearUpper once on import, before whatever is loaded after it.
 */
import { clearUpper } from './fakeUpper';

clearUpper();
