// The older player with the objects that tests look at.
import '../../../game/Main';

export { rt } from '../../../game/runtime/globals';
