/*
 * Contributes one fixed folder right under the root of the catalog. The parent that is passed in
 * is ignored, and whoever watches gets the same box, which nothing here sets again.
 */
import { observable } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  entityApiVersion,
  entitySourceInjectionToken,
  rootEntity,
} from "#kube/entities/contracts.ts";
import { autoDiscoveredEntityKind } from "../contracts.ts";

export const autoDiscoveredEntitySourceInjectable = getInjectable({
  id: "entity-source-auto-discovered",
  injectionToken: entitySourceInjectionToken,
  instantiate: () => {
    // Shallow, so that MobX leaves the list and the entity plain.
    const folder = observable.box(
      [
        {
          apiVersion: entityApiVersion,
          kind: autoDiscoveredEntityKind,
          metadata: { id: "auto-discovered", name: "Kubernetes Clusters" },
        },
      ],
      { deep: false },
    );

    return { forParentEntityKind: rootEntity, watchChildrenFor: () => folder };
  },
});
