import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import {
  type MessageChannel,
  messageChannelSenderForInjectionToken,
  type RequestChannel,
  requestChannelRequesterForInjectionToken,
} from "#shell/messaging/contracts.ts";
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

const request = <Request, Response>(
  operation: InjectionToken2<() => (request: Request) => Promise<Response>>,
  channel: RequestChannel<Request, Response>,
) =>
  getInjectable({
    id: operation.id,
    injectionToken: operation,
    instantiate: (di) =>
      di.inject(requestChannelRequesterForInjectionToken)(channel) as (
        request: Request,
      ) => Promise<Response>,
  });

const send = <Message>(
  operation: InjectionToken2<() => (message: Message) => void>,
  channel: MessageChannel<Message>,
) =>
  getInjectable({
    id: operation.id,
    injectionToken: operation,
    instantiate: (di) =>
      di.inject(messageChannelSenderForInjectionToken)(channel) as (message: Message) => void,
  });

/** What concerns more than the page, main does for it. */
export const operationsOfMain = getInjectableBunch([
  request(openLinkInBrowserInjectionToken, openLinkInBrowserChannel),
  request(openPathPickingDialogInjectionToken, openPathPickingDialogChannel),
  request(showFileSaveDialogInjectionToken, showFileSaveDialogChannel),
  request(usingArm64TranslationInjectionToken, usingArm64TranslationChannel),
  request(requestQuitOfAppInjectionToken, requestQuitOfAppChannel),
  request(requestRestartOfAppInjectionToken, requestRestartOfAppChannel),
  send(bringApplicationToFrontInjectionToken, bringApplicationToFrontChannel),
  send(showItemInFolderInjectionToken, showItemInFolderChannel),
  send(toggleDeveloperToolsPanelInjectionToken, toggleDeveloperToolsPanelChannel),
  send(requestRestartOfAppInSafeModeInjectionToken, requestRestartOfAppInSafeModeChannel),
  send(requestRestartOfAppOutOfSafeModeInjectionToken, requestRestartOfAppOutOfSafeModeChannel),
]);
