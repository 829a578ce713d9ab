/*
 * Handles the envelopes that main sends to this window. One listener sorts them by type: messages
 * go to the matching listeners, requests are answered back through main by correlation id, and the
 * rest start or end provided values and update followed ones. The maps of provisions and
 * observations are shared with the modules that fill them, so an id that is no longer in them has
 * no effect.
 */
import { runInAction, when } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  answerRequestChannel,
  describeWindowWire,
  type Envelope,
  envelopeChannel,
  type WireResult,
  wireError,
  wireOk,
} from "../channels.ts";
import {
  isWindowIncomplete,
  thisWindowIdInjectionToken,
  windowMessageListenerInjectionToken,
  windowRequestListenerInjectionToken,
} from "../contracts.ts";
import { observationsInThisWindowInjectable } from "./follow-values.ts";
import { provideToWindowInjectable, provisionsInThisWindowInjectable } from "./provide-values.ts";

type EnvelopeOf<Type extends Envelope["type"]> = Extract<Envelope, { readonly type: Type }>;

export const receiveWindowMessageInjectable = make("receive-window-message", (di) => {
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

  return ({ channelId, message, from }: EnvelopeOf<"message">) => {
    // Listeners are looked up when the message arrives, and those of the same channel all get it.
    // With none, the message is dropped; unlike a request, it has no one waiting.
    for (const { channel, handler } of di.injectMany(windowMessageListenerInjectionToken)) {
      if (channel.id === channelId) {
        withOrphanPromiseFor(`window-message(${channelId})`)(handler)(message as never, from);
      }
    }
  };
});

export const answerWindowRequestInjectable = make("answer-window-request", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const getAll = di.inject(computedInjectManyInjectionToken);
  const allListeners = getAll(windowRequestListenerInjectionToken);

  // Finds the one listener that may answer and passes on its result. A throw here, or in the
  // handler, becomes the error result that the asking window receives.
  const getAnswer = async ({ channelId, request: asked, from }: EnvelopeOf<"request">) => {
    const find = () => allListeners.get().filter(({ channel }) => channel.id === channelId);
    // A listener may be registered later than the request arrives. The wait ends with the first
    // match, or once the window is no longer incomplete, so that a missing listener leads to an
    // error and not to endless waiting.
    await when(() => find().length > 0 || !isWindowIncomplete(getAll));
    const listeners = find();
    const [listener, another] = listeners;
    const thisWindow = describeWindowWire(di.inject(thisWindowIdInjectionToken));

    if (!listener) {
      throw new Error(`${thisWindow} has no listener for request channel "${channelId}"`);
    }

    // One request has one answer, so two listeners are refused before either handler has run.
    if (another) {
      throw new Error(
        `${thisWindow} has ${listeners.length} listeners for request channel "${channelId}", so its answer is ambiguous`,
      );
    }

    return listener.handler(asked as never, from);
  };

  return async (envelope: EnvelopeOf<"request">) => {
    const { correlationId } = envelope;
    const send = async (result: WireResult) =>
      request(answerRequestChannel, { correlationId, result });

    try {
      // Awaited inside the try, so that a failure to send is caught as well as a failure to
      // answer.
      await send(wireOk(await getAnswer(envelope)));
    } catch (error) {
      // Also when the answer itself can't be sent: who asked would wait for ever.
      await send(wireError(error));
    }
  };
});

export const envelopesListenerInjectable = getMessageChannelListenerInjectable({
  id: "window-messaging-envelopes",
  channel: envelopeChannel,
  getHandler: (di) => {
    const receiveMessage = di.inject(receiveWindowMessageInjectable);
    const answerRequest = di.inject(withOrphanPromiseForInjectionToken)("window-request")(
      di.inject(answerWindowRequestInjectable),
    );
    const provide = di.inject(provideToWindowInjectable);
    const provisions = di.inject(provisionsInThisWindowInjectable);
    const observations = di.inject(observationsInThisWindowInjectable);

    return (envelope) => {
      switch (envelope.type) {
        case "message":
          return receiveMessage(envelope);
        case "request":
          return answerRequest(envelope);
        case "observe":
          return provide(envelope);
        case "unobserve":
          // Calling the disposer stops the publishing; removing the entry alone would leave the
          // reaction running.
          provisions.get(envelope.observationId)?.();
          provisions.delete(envelope.observationId);
          return;
        case "value":
          // A value that arrives after this window stopped following finds no state and is
          // ignored.
          return runInAction(() =>
            observations.get(envelope.observationId)?.state.set(envelope.value),
          );
        case "observation-ended":
          return runInAction(() => {
            // Only the state falls back to its pending value. The entry stays, so values from the
            // next page of the followed window arrive under the same id.
            const observation = observations.get(envelope.observationId);
            observation?.state.set(observation.pendingValue);
          });
      }
    };
  },
});
