import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import { modelUpdateEventName } from "./contracts.ts";

/** Holds the model of a store, and tells of each that differs from the one before. */
export const createModel = <Model>(initial: Model) => {
  const events = createTypedEventEmitter<{ [modelUpdateEventName]: [model: Model] }>();
  let current = initial;

  return {
    events,
    get: () => current,
    /** Answers whether the model was another. */
    update: (model: Model): boolean => {
      const isOther = JSON.stringify(model) !== JSON.stringify(current);

      if (isOther) {
        current = model;
        events.emit(modelUpdateEventName, model);
      }

      return isOther;
    },
  };
};
