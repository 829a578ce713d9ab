import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { virtualListsFeature } from "#ui/components/virtual-lists/feature.ts";
import { tableViewKeyForInjectionToken } from "./contracts.ts";
import { tableStylesheet } from "./stylesheet.ts";

const tableViewKeyForInjectable = getInjectable2({
  id: "table-view-key-for",
  injectionToken: tableViewKeyForInjectionToken,
  instantiate: () => () => (kind, param) => JSON.stringify([kind, param]),
});

export const tableFeature = getFeature({
  id: "table",
  register: (di) => di.register(tableStylesheet, tableViewKeyForInjectable),
  dependencies: [iconFeature, virtualListsFeature],
});
