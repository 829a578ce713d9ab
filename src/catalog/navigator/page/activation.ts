import { onEntityClickInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorItemActivationInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";

/** Does what a click on an entity or item does, besides opening its row. */
export const activateInNavigatorInjectable = getInjectable({
  id: "activate-in-navigator",
  instantiate: (di) => {
    const { nodeOf } = di.inject(navigatorItemSourcesInjectable);
    const onEntityClick = di.inject(onEntityClickInjectionToken);

    return (entity: Entity): unknown => {
      const node = nodeOf(entity.metadata.uid);

      if (!node) {
        return onEntityClick(entity);
      }

      const { kind, scopeIds } = node.declaration;

      return Promise.all(
        di
          .injectMany(navigatorItemActivationInjectionToken.for(kind).for(scopeIds))
          .map((activate) => activate(...node.place.ids)),
      );
    };
  },
});
