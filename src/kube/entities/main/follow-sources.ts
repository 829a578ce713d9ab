import { autorun } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { entitiesInjectionToken } from "../contracts.ts";

/** Clusters come and go also while no window looks. What stays followed is also quick to read. */
export const followEntitySourcesInjectableBunch = getInstantInjectableBunch({
  id: "follow-entity-sources",
  run: {
    consumptions: [entitiesInjectionToken],
    instantiate: (di) => () => {
      const entities = di.inject(entitiesInjectionToken)();

      return () => autorun(() => entities.get());
    },
  },
});
