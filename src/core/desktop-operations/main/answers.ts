/*
 * Connects the channels on which windows ask for something with the operations that main has for
 * it. Requests go through `answer` and give a promise of a response, messages go through `follow`
 * and give nothing back. In both, the injected operation itself is the handler, so its parameter
 * and result have to match those of the channel. All listeners are registered together as one
 * bunch.
 */
import type { Alias } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
  type MessageChannel,
  type RequestChannel,
} from "#core/messaging/contracts.ts";
import {
  bringApplicationToFrontChannel,
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserChannel,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogChannel,
  openPathPickingDialogInjectionToken,
  requestQuitOfAppChannel,
  requestRestartOfAppChannel,
  requestRestartOfAppInSafeModeChannel,
  requestRestartOfAppInSafeModeInjectionToken,
  requestRestartOfAppOutOfSafeModeChannel,
  requestRestartOfAppOutOfSafeModeInjectionToken,
  showFileSaveDialogChannel,
  showFileSaveDialogInjectionToken,
  showItemInFolderChannel,
  showItemInFolderInjectionToken,
  toggleDeveloperToolsPanelChannel,
  toggleDeveloperToolsPanelInjectionToken,
  usingArm64TranslationChannel,
  usingArm64TranslationInjectionToken,
} from "../contracts.ts";
import { requestQuitOfAppInjectable } from "./contracts.ts";
import { restartInjectable } from "./restart.ts";

// What windows ask for, main does with its own operations.

const answer = <Request, Response>(
  channel: RequestChannel<Request, Response>,
  operation: Alias<() => (request: Request) => Promise<Response>>,
) =>
  getRequestChannelListenerInjectable<Request, Response>({
    channel,
    getHandler: (di) => di.inject(operation),
  });

/**
 * The listeners made here share one id and differ by their channel and operation.
 */
const follow = <Message>(
  channel: MessageChannel<Message>,
  operation: Alias<() => (message: Message) => void>,
) =>
  getMessageChannelListenerInjectable<Message>({
    id: "desktop-shell",
    channel,
    getHandler: (di) => di.inject(operation),
  });

export const answers = getInjectableBunch([
  answer(openLinkInBrowserChannel, openLinkInBrowserInjectionToken),
  answer(openPathPickingDialogChannel, openPathPickingDialogInjectionToken),
  answer(showFileSaveDialogChannel, showFileSaveDialogInjectionToken),
  answer(usingArm64TranslationChannel, usingArm64TranslationInjectionToken),
  answer(requestQuitOfAppChannel, requestQuitOfAppInjectable),
  getRequestChannelListenerInjectable({
    channel: requestRestartOfAppChannel,
    // Unlike in `answer`, the restart is injected only when a request arrives, not when the
    // handler is made. The wrapper also drops the request, so that the restart is called without
    // arguments.
    getHandler: (di) => () => di.inject(restartInjectable)(),
  }),
  follow(bringApplicationToFrontChannel, bringApplicationToFrontInjectionToken),
  follow(showItemInFolderChannel, showItemInFolderInjectionToken),
  follow(toggleDeveloperToolsPanelChannel, toggleDeveloperToolsPanelInjectionToken),
  follow(requestRestartOfAppInSafeModeChannel, requestRestartOfAppInSafeModeInjectionToken),
  follow(requestRestartOfAppOutOfSafeModeChannel, requestRestartOfAppOutOfSafeModeInjectionToken),
]);
