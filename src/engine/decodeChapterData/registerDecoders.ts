import { CoreType } from '../config/CoreType';
import { decoderRegistry } from './decoderRegistry';
import { ArticleDecode } from './exeCmdCore/articleDecode/ArticleDecode';
import { PictureBookViewDecode } from './exeCmdCore/BookCore/PictureBookViewDecode';
import { BustViewDecode } from './exeCmdCore/bustCore/BustViewDecode';
import { ChatViewDecode } from './exeCmdCore/chatCore/ChatViewDecode';
import { HalfViewDecode } from './exeCmdCore/halfCore/HalfViewDecode';
import { PhoneViewDecode } from './exeCmdCore/phoneCore/PhoneViewDecode';

export function registerDecoders(): void {
  decoderRegistry.set(CoreType.CHATCORE, ChatViewDecode);
  decoderRegistry.set(CoreType.HALFCORE, HalfViewDecode);
  decoderRegistry.set(CoreType.BUSTCORE, BustViewDecode);
  decoderRegistry.set(CoreType.BOOKCORE, PictureBookViewDecode);
  decoderRegistry.set(CoreType.PHONE_CORE, PhoneViewDecode);
  decoderRegistry.set(CoreType.ARTICLE_CORE, ArticleDecode);
}
