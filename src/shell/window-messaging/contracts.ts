import type { IComputedValue } from "mobx";
import type { FactoryOf } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  type InjectionToken2,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { ComputedInjectMany } from "#core/container/reactive/computed-inject-many.ts";
import { type WindowKind, windowOnlyTagsFor } from "#core/container/window-only.ts";
import type {
  Channel,
  ComputedChannel,
  ComputedChannelArgument,
  MessageChannel,
  RequestChannel,
} from "#core/messaging/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { AnyFunction, MaybePromise } from "#core/utilities/values/types.ts";

// Every window is made of the same features. Here one of them speaks with another, by its id.

export const applicationWindowId = "application-window";

/** Names the application window, or a sub-window by its kind and the id that it was opened with. */
export type WindowId = typeof applicationWindowId | { readonly kind: string; readonly id: string };

/** The address of what goes to every open window, the sender included. */
export const allWindows = "all-windows";

export const isApplicationWindow = (window: WindowId): window is typeof applicationWindowId =>
  window === applicationWindowId;

/** Tells windows apart in maps. */
export const getWindowKey = (window: WindowId): string =>
  isApplicationWindow(window) ? window : JSON.stringify([window.kind, window.id]);

export const isSameWindow = (one: WindowId, other: WindowId): boolean =>
  getWindowKey(one) === getWindowKey(other);

/** Names a sub-window to main and to its own page. */
export type SubWindowRef = { readonly kindId: string; readonly id: string };

/** Only in the page of a sub-window. */
export const subWindowRefInjectionToken = getInjectionToken2<() => SubWindowRef>({
  id: "sub-window-ref",
  cardinality: "zero-or-one",
})();

/** The window that the code runs in. */
export const thisWindowIdInjectionToken = getServiceInjectionToken<WindowId>("this-window-id");

export const windowIsOpenInjectionToken =
  getServiceInjectionToken<(window: WindowId) => Promise<boolean>>("window-is-open");

/** Resolves once this window knows which are open. */
export const windowIsOpenReactiveInjectionToken =
  getServiceInjectionToken<(window: WindowId) => Promise<IComputedValue<boolean>>>(
    "window-is-open-reactive",
  );

/** A parameter for what a channel carries, and none where it carries nothing. */
type Carrying<Payload> = Parameters<FactoryOf<void, Payload>>;

/** Resolves once the message is on its way. Rejects when the window is not open. */
export const sendMessageToWindowInjectionToken =
  getServiceInjectionToken<
    <Message>(
      window: WindowId | typeof allWindows,
      channel: MessageChannel<Message>,
      ...message: Carrying<Message>
    ) => Promise<void>
  >("send-message-to-window");

/** Waits as long as the window takes, but no longer than it is there. */
export const requestFromWindowInjectionToken =
  getServiceInjectionToken<
    <Request, Response>(
      window: WindowId,
      channel: RequestChannel<Request, Response>,
      ...request: Carrying<Request>
    ) => Promise<Response>
  >("request-from-window");

/**
 * Follows a value of another window. It is the pending value until the first has come, and whenever the
 * window is closed:
 *
 *     const getSelectedPod = di.inject(computedChannelOfWindowInjectionToken)()({
 *       of: applicationWindowId,
 *       channel: selectedPodChannel,
 *       pendingValue: undefined,
 *     });
 */
export const computedChannelOfWindowInjectionToken = getServiceInjectionToken<
  <Value, Argument extends ComputedChannelArgument, PendingValue>(options: {
    readonly of: WindowId;
    readonly channel: ComputedChannel<Value, Argument>;
    readonly pendingValue: PendingValue;
  }) => FactoryOf<IComputedValue<Value | PendingValue>, Argument>
>("computed-channel-of-window");

// What a window does for the others

/** Told by whoever still loads something that sub-windows show, or that answers other windows. */
export const whatSubWindowsRenderIsLoadingInjectionToken = getInjectionToken2<
  () => IComputedValue<boolean>
>({ id: "what-sub-windows-render-is-loading", cardinality: "zero-or-many" })();

/** Whether features or extensions of this window may still be on their way. Reactive. */
export const isWindowIncomplete = (getAll: ComputedInjectMany): boolean =>
  getAll(whatSubWindowsRenderIsLoadingInjectionToken)
    .get()
    .some((isLoading) => isLoading.get());

export const windowMessageListenerInjectionToken = getInjectionToken2<
  () => {
    readonly channel: Channel;
    readonly handler: (message: never, from: WindowId) => void;
  }
>({ id: "window-message-listener", cardinality: "zero-or-many" })();

export const windowRequestListenerInjectionToken = getInjectionToken2<
  () => {
    readonly channel: Channel;
    readonly handler: (request: never, from: WindowId) => unknown;
  }
>({ id: "window-request-listener", cardinality: "zero-or-many" })();

export const windowComputedChannelProviderInjectionToken = getInjectionToken2<
  () => {
    readonly channel: Channel;
    readonly provide: (argument: never, follower: WindowId) => Reactive<unknown>;
  }
>({ id: "window-computed-channel-provider", cardinality: "zero-or-many" })();

// What a listener does is registered first, since it may be called as soon as it is there.

type ListenerOptions<SomeChannel> = {
  readonly id: string;
  readonly channel: SomeChannel;
  /** The kinds of windows that have it: all unless given. */
  readonly windows?: readonly WindowKind[];
};

const getListenerBunch = <Handler extends AnyFunction>(
  kind: string,
  injectionToken: InjectionToken2<() => { readonly channel: Channel; readonly handler: Handler }>,
  {
    id,
    channel,
    windows,
    handler,
  }: ListenerOptions<Channel> & { readonly handler: Instantiable<() => Handler> },
) => {
  const handlerInjectable = getInjectableForInstantiable(`${kind}-${id}-handler`, handler);

  return getInjectableBunch({
    _private: getInjectableBunch({ handler: handlerInjectable }),
    listener: getInjectable({
      id: `${kind}-${id}`,
      injectionToken,
      tags: windowOnlyTagsFor(windows),
      instantiate: (di) => ({ channel, handler: di.inject(handlerInjectable) }),
    }),
  });
};

/**
 * Listens to what other windows send to this one:
 *
 *     export const selectPodListenerInjectableBunch = getWindowMessageListenerInjectableBunch({
 *       id: "select-pod",
 *       channel: selectPodChannel,
 *       windows: ["application"],
 *       handler: {
 *         consumptions: [selectPodInjectionToken],
 *         instantiate: (di) => di.inject(selectPodInjectionToken),
 *       },
 *     });
 */
export const getWindowMessageListenerInjectableBunch = <
  Message,
  const Consumptions extends readonly AnyToken[] = readonly [],
>(
  options: ListenerOptions<MessageChannel<Message>> & {
    readonly handler: Instantiable<() => (message: Message, from: WindowId) => void, Consumptions>;
  },
) => getListenerBunch("window-message-listener", windowMessageListenerInjectionToken, options);

/** Answers what other windows ask this one. A channel has one such listener in a window. */
export const getWindowRequestListenerInjectableBunch = <
  Request,
  Response,
  const Consumptions extends readonly AnyToken[] = readonly [],
>(
  options: ListenerOptions<RequestChannel<Request, Response>> & {
    readonly handler: Instantiable<
      () => (request: Request, from: WindowId) => MaybePromise<Response>,
      Consumptions
    >;
  },
) => getListenerBunch("window-request-listener", windowRequestListenerInjectionToken, options);

/** Provides a value of this window to those that follow it. */
export const getWindowComputedChannelProviderInjectableBunch = <
  Value,
  Argument extends ComputedChannelArgument,
  const Consumptions extends readonly AnyToken[] = readonly [],
>({
  id,
  channel,
  windows,
  provide,
}: ListenerOptions<ComputedChannel<Value, Argument>> & {
  readonly provide: Instantiable<
    () => (argument: Argument, follower: WindowId) => Reactive<Value>,
    Consumptions
  >;
}) => {
  const providerId = `window-computed-channel-provider-${id}`;
  const provideInjectable = getInjectableForInstantiable(`${providerId}-provide`, provide);

  return getInjectableBunch({
    _private: getInjectableBunch({ provide: provideInjectable }),
    provider: getInjectable({
      id: providerId,
      injectionToken: windowComputedChannelProviderInjectionToken,
      tags: windowOnlyTagsFor(windows),
      instantiate: (di) => ({ channel, provide: di.inject(provideInjectable) }),
    }),
  });
};

// In main

/** An open window, as main reaches it with messages. */
export type WindowForMessaging = {
  readonly id: WindowId;
  readonly window: {
    readonly connectedPage: IComputedValue<object | undefined>;
    readonly send: (message: { readonly channel: string; readonly data: unknown }) => void;
  };
};

/** Open windows, in main. Whoever opens windows contributes a list that follows them. */
export const windowsForMessagingInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly WindowForMessaging[]>
>({ id: "windows-for-messaging", cardinality: "zero-or-many" })();
