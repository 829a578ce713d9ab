/*
 * Adds the rules for links to the formatting instructions of the chat.
 */
import { outputFormattingDirectiveInjectionToken } from "#core/ai-chat/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { aiChatAssistantMessageLinkDirectiveInjectionToken } from "../contracts.ts";
import { getLinkFormattingText } from "../formatting.ts";

export const directiveForLinkFormattingInjectable = getInjectable({
  id: "directive-for-link-formatting",
  injectionToken: outputFormattingDirectiveInjectionToken,
  // The directives are collected on each call, and with none registered the result is undefined.
  instantiate: (di) => () =>
    getLinkFormattingText(di.injectMany(aiChatAssistantMessageLinkDirectiveInjectionToken)),
});
