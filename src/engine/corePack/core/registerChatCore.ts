import { CoreType } from '../../config/CoreType';
import { ChatCore } from './ChatCore/ChatCore';
import { coreRegistry } from './coreRegistry';

/** Chats become playable. */
export function registerChatCore(): void {
  coreRegistry.set(CoreType.CHATCORE, ChatCore);
}
