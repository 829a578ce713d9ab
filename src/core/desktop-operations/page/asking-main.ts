/*
 * Implements desktop operations in a page by passing them on to main over channels. Small helpers
 * pair the token of an operation with its channel: the requesting ones give a promise of main's
 * answer, the sending ones give nothing back. Each kind has a variant for operations without
 * input, which keeps stray arguments from travelling along. The exported bunch applies the fitting
 * helper to each operation.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  type MessageChannel,
  messageChannelSenderForInjectionToken,
  type RequestChannel,
  requestChannelRequesterForInjectionToken,
  voidMessageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import { ignoreArgs } from "#core/utilities/functions/invoke.ts";
import {
  bringApplicationToFrontChannel,
  bringApplicationToFrontInjectionToken,
  openLinkInBrowserChannel,
  openLinkInBrowserInjectionToken,
  openPathPickingDialogChannel,
  openPathPickingDialogInjectionToken,
  requestQuitOfAppChannel,
  requestQuitOfAppInjectionToken,
  requestRestartOfAppChannel,
  requestRestartOfAppInjectionToken,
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

/**
 * Takes the id from the token, so that an implementation is registered under the same id as the
 * operation it stands for. `instantiate` gives the operation itself, not its result.
 */
const implement = <Operation>(
  operation: InjectionToken2<() => Operation>,
  instantiate: (di: Di) => Operation,
) => getInjectable({ id: operation.id, injectionToken: operation, instantiate });

/**
 * The argument of the caller goes to main as it is, so it has to be something that can be sent
 * between processes. `Request` and `Response` are type parameters here and hide the browser's
 * global types of those names. The cast only gives the requester the plain function type that the
 * token asks for.
 */
const request = <Request, Response>(
  operation: InjectionToken2<() => (request: Request) => Promise<Response>>,
  channel: RequestChannel<Request, Response>,
) =>
  implement(
    operation,
    (di) =>
      di.inject(requestChannelRequesterForInjectionToken)(channel) as (
        request: Request,
      ) => Promise<Response>,
  );

/**
 * For operations whose caller needs no answer: the function returns nothing, so a caller can't
 * learn from it whether main did the work. The message is passed on unchanged, as in `request`.
 */
const send = <Message>(
  operation: InjectionToken2<() => (message: Message) => void>,
  channel: MessageChannel<Message>,
) =>
  implement(
    operation,
    (di) => di.inject(messageChannelSenderForInjectionToken)(channel) as (message: Message) => void,
  );

// Buttons call these two directly, and an event can't cross to main.

const requestWithNothing = <Response>(
  operation: InjectionToken2<() => () => Promise<Response>>,
  channel: RequestChannel<void, Response>,
) =>
  implement(operation, (di) =>
    ignoreArgs(di.inject(requestChannelRequesterForInjectionToken)(channel)),
  );

/**
 * Uses the sender made for channels without a message, where `requestWithNothing` has to wrap its
 * requester in `ignoreArgs` to the same end.
 */
const sendNothing = (operation: InjectionToken2<() => () => void>, channel: MessageChannel<void>) =>
  implement(operation, (di) => di.inject(voidMessageChannelSenderForInjectionToken)(channel));

/** What concerns more than the page, main does for it. */
export const operationsOfMain = getInjectableBunch([
  request(openLinkInBrowserInjectionToken, openLinkInBrowserChannel),
  request(openPathPickingDialogInjectionToken, openPathPickingDialogChannel),
  request(showFileSaveDialogInjectionToken, showFileSaveDialogChannel),
  requestWithNothing(usingArm64TranslationInjectionToken, usingArm64TranslationChannel),
  requestWithNothing(requestQuitOfAppInjectionToken, requestQuitOfAppChannel),
  requestWithNothing(requestRestartOfAppInjectionToken, requestRestartOfAppChannel),
  sendNothing(bringApplicationToFrontInjectionToken, bringApplicationToFrontChannel),
  send(showItemInFolderInjectionToken, showItemInFolderChannel),
  sendNothing(toggleDeveloperToolsPanelInjectionToken, toggleDeveloperToolsPanelChannel),
  send(requestRestartOfAppInSafeModeInjectionToken, requestRestartOfAppInSafeModeChannel),
  send(requestRestartOfAppOutOfSafeModeInjectionToken, requestRestartOfAppOutOfSafeModeChannel),
]);
