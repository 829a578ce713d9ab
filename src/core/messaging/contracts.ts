import type { FactoryOf, Injectable } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken, type InjectionToken } from "#core/container/injection-token.ts";
import { type MaybeReactive, maybeGet } from "#core/utilities/reactive/reactive.ts";
import type { Disposer, MaybePromise } from "#core/utilities/values/types.ts";

declare const carried: unique symbol;

/** A channel, on which processes agree to talk with each other. Declare it once, in a package's `contracts.ts`. */
export type Channel<Carried = unknown> = {
  readonly id: string;
  /** Spares the windows messages that only the main process listens to. */
  readonly isForMain?: boolean;
  /** Only there for the compiler. */
  readonly [carried]?: Carried;
};

/** Carries messages that nobody answers, to every process that listens. */
export type MessageChannel<Message> = Channel<{ readonly message: Message }>;

/** Carries requests that the main process answers. */
export type RequestChannel<Request, Response> = Channel<{
  readonly request: Request;
  readonly response: Response;
}>;

/** Selects what is computed, for example by an id. What needs several texts joins them to one. */
export type ComputedChannelArgument = string | number | boolean | undefined;

/** Carries a value that one process computes to those that follow it. */
export type ComputedChannel<Value, Argument extends ComputedChannelArgument = undefined> = Channel<{
  readonly value: Value;
  readonly argument: Argument;
}>;

/**
 * A channel of messages. They cross to other processes, so they are plain data:
 *
 *     export const podSelectedChannel = getMessageChannel<{ podId: string }>("pod-selected");
 */
export const getMessageChannel = <Message = void>(id: string): MessageChannel<Message> => ({ id });

/** A channel that only the main process listens to: windows never see its messages. */
export const getMessageChannelToMain = <Message = void>(id: string): MessageChannel<Message> => ({
  id,
  isForMain: true,
});

/** `export const readFileChannel = getRequestChannel<{ path: string }, string>("read-file");` */
export const getRequestChannel = <Request = void, Response = void>(
  id: string,
): RequestChannel<Request, Response> => ({ id });

/** `export const openTabsChannel = getComputedChannel<readonly Tab[]>("open-tabs");` */
export const getComputedChannel = <Value, Argument extends ComputedChannelArgument = undefined>(
  id: string,
): ComputedChannel<Value, Argument> => ({ id });

/** A parameter for what a channel carries, and none where it carries nothing. */
type Carrying<Payload> = Parameters<FactoryOf<void, Payload>>;

export type SendMessageToChannel = <Message>(
  channel: MessageChannel<Message>,
  ...message: Carrying<Message>
) => void;

export type RequestFromChannel = <Request, Response>(
  channel: RequestChannel<Request, Response>,
  ...request: Carrying<Request>
) => Promise<Response>;

/**
 * Reaches all listeners of the channel: those of the main process, and those of every window unless the channel
 * is one to main.
 */
export const sendMessageToChannelInjectionToken = getInjectionToken<SendMessageToChannel>({
  id: "send-message-to-message-channel",
});

/** Asks the main process, also from within it. Rejects with the error of whoever answers. */
export const requestFromChannelInjectionToken = getInjectionToken<RequestFromChannel>({
  id: "request-from-request-channel",
});

/** `const selectPod = di.inject(messageChannelSenderForInjectionToken)(podSelectedChannel);` */
export const messageChannelSenderForInjectionToken = getInjectionToken<
  <Message>(channel: MessageChannel<Message>) => (...message: Carrying<Message>) => void
>({ id: "message-channel-sender-for" });

/** The same for a channel without messages, safe to be called with arguments, as by an event. */
export const voidMessageChannelSenderForInjectionToken = getInjectionToken<
  (channel: MessageChannel<void>) => () => void
>({ id: "void-message-channel-sender-for" });

/** `const readFile = di.inject(requestChannelRequesterForInjectionToken)(readFileChannel);` */
export const requestChannelRequesterForInjectionToken = getInjectionToken<
  <Request, Response>(
    channel: RequestChannel<Request, Response>,
  ) => (...request: Carrying<Request>) => Promise<Response>
>({ id: "request-channel-requester-for" });

/**
 * Implements a function by asking main over a channel:
 *
 *     export const activateClusterInjectable = getChannelRequesterInjectable({
 *       id: "activate-cluster",
 *       injectionToken: activateClusterInjectionToken,
 *       channel: activateClusterChannel,
 *     });
 */
export const getChannelRequesterInjectable = <Request, Response>({
  channel,
  ...options
}: {
  readonly id: string;
  readonly injectionToken: InjectionToken<(request: Request) => Promise<Response>>;
  readonly channel: RequestChannel<Request, Response>;
}) =>
  getInjectable({
    ...options,
    instantiate: (di) => {
      const requestFromChannel = di.inject(requestFromChannelInjectionToken);

      return (request: Request) =>
        requestFromChannel(channel as RequestChannel<unknown, Response>, request);
    },
  });

export type MessageChannelListener = {
  readonly channel: Channel;
  readonly handler: (message: unknown) => void;
};

export type RequestChannelListener = {
  readonly channel: Channel;
  /** The signal aborts when the page that asks has gone. Main itself gives none. */
  readonly handler: (request: unknown, untilSenderGoes?: AbortSignal) => Promise<unknown>;
  readonly isAskedAtStart?: boolean;
};

export const messageChannelListenerInjectionToken = getInjectionToken<MessageChannelListener>({
  id: "message-channel-listener",
});

export const requestChannelListenerInjectionToken = getInjectionToken<RequestChannelListener>({
  id: "request-channel-listener",
});

/** Lets other processes reach a listener, until the function that it gives is called. */
export const enlistMessageChannelListenerInjectionToken = getInjectionToken<
  (listener: MessageChannelListener) => Disposer
>({ id: "listening-to-a-message-channel" });

export const enlistRequestChannelListenerInjectionToken = getInjectionToken<
  (listener: RequestChannelListener) => Disposer
>({ id: "listening-to-a-request-channel" });

/**
 * Listens to a message channel in every process that it is registered in:
 *
 *     export const showSelectedPodInjectable = getMessageChannelListenerInjectable({
 *       id: "show-selected-pod",
 *       channel: podSelectedChannel,
 *       getHandler: (di) => {
 *         const showDetails = di.inject(showDetailsInjectionToken);
 *
 *         return ({ podId }) => showDetails(podId);
 *       },
 *     });
 */
export const getMessageChannelListenerInjectable = <Message>({
  id,
  channel,
  getHandler,
  isEnabled = () => true,
  ...options
}: {
  /** Unique among the listeners of the channel. */
  readonly id: string;
  readonly channel: MessageChannel<Message>;
  /** Called at the first message. */
  readonly getHandler: (di: Di) => MaybePromise<Handler<Message, void>>;
  /** Messages that arrive while it does not hold are dropped. */
  readonly isEnabled?: (di: Di) => MaybeReactive<boolean>;
  readonly tags?: readonly unknown[];
  readonly causesSideEffects?: boolean;
}): Injectable<() => MessageChannelListener> =>
  getInjectable({
    ...options,
    id: `${channel.id}-message-listener-${id}`,
    injectionToken: messageChannelListenerInjectionToken,
    instantiate: (di) => {
      let enablement: MaybeReactive<boolean> | undefined;
      let handler: MaybePromise<Handler<Message, void>> | undefined;

      return {
        channel,
        handler: (message) => {
          enablement ??= isEnabled(di);

          if (!maybeGet(enablement)) {
            return;
          }

          handler ??= getHandler(di);

          if (handler instanceof Promise) {
            void handler.then((handle) => handle(message as Message));
          } else {
            handler(message as Message);
          }
        },
      };
    },
  });

/**
 * Answers the requests of a channel. Only the main process does, and each channel in one place:
 *
 *     export const readFileListenerInjectable = getRequestChannelListenerInjectable({
 *       channel: readFileChannel,
 *       getHandler: (di) => {
 *         const readFile = di.inject(readFileInjectionToken);
 *
 *         return ({ path }) => readFile(path);
 *       },
 *     });
 */
export const getRequestChannelListenerInjectable = <Request, Response>({
  channel,
  getHandler,
  isAskedAtStart = false,
}: {
  readonly channel: RequestChannel<Request, Response>;
  /** Called at the first request. */
  readonly getHandler: (di: Di) => MaybePromise<Handler<Request, MaybePromise<Response>>>;
  /**
   * Every page asks this, without a parameter, before it can draw. Main tells it by itself, with the first
   * answer that a page gets.
   */
  readonly isAskedAtStart?: boolean;
}): Injectable<() => RequestChannelListener> =>
  getInjectable({
    id: `${channel.id}-request-listener`,
    injectionToken: requestChannelListenerInjectionToken,
    instantiate: (di) => {
      let handler: MaybePromise<Handler<Request, MaybePromise<Response>>> | undefined;

      return {
        channel,
        isAskedAtStart,
        handler: async (request) => {
          handler ??= getHandler(di);

          return (await handler)(request as Request);
        },
      };
    },
  });

/** The questions of every page at its start, answered at once: the answers by the ids of their channels. */
export const firstAnswersChannel = getRequestChannel<void, Readonly<Record<string, unknown>>>(
  "first-answers",
);

type Handler<Payload, Outcome> = (payload: Payload) => Outcome;
