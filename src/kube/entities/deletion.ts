/*
 * Passes on that an entity was deleted, over a message channel, and runs the handlers registered
 * for its version and kind on the listening side.
 */
import { provide } from "#core/container/injectable.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  messageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  type Entity,
  emitEntityDeletedInjectionToken,
  onEntityDeletedInjectionToken,
} from "./contracts.ts";

const entityDeletedChannel = getMessageChannel<Entity>("on-entity-deleted");

export const emitEntityDeletedInjectable = provide(emitEntityDeletedInjectionToken, (di) =>
  di.inject(messageChannelSenderForInjectionToken)(entityDeletedChannel),
);

export const runEntityDeletionHandlersInjectable = getMessageChannelListenerInjectable({
  id: "run-all-handlers",
  channel: entityDeletedChannel,
  getHandler: (di) => (entity) => {
    const ofVersion = onEntityDeletedInjectionToken.for(entity.apiVersion);
    // Handlers of the exact kind come before those registered for "*".
    const handlers = [entity.kind, "*"].flatMap((kind) => di.injectMany(ofVersion.for(kind)));

    for (const handler of handlers) {
      // A handler may still be a promise. It then runs later than the others, and nobody waits for
      // it.
      if (handler instanceof Promise) {
        void handler.then((handle) => handle(entity));
      } else {
        handler(entity);
      }
    }
  },
});
