/*
 * Enters the chat's core class in the registry under its core type.
 */
import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { ChatCore } from './ChatCore';

/** Chats become playable. */
export function registerChatCore(): void {
  coreRegistry.set(CoreType.CHATCORE, ChatCore);
}
