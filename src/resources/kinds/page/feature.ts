import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { itemObjectListFeature } from "#resources/lists/page/feature.ts";
import * as podList from "./pod/pod-list.tsx";

/** The lists and details of each kind, and what can be done with its objects. */
export const resourceKindsFeature = getFeature({
  id: "resource-kinds",
  register: (di) => registerInjectablesFromModules(di, [podList]),
  dependencies: [itemObjectListFeature],
});
