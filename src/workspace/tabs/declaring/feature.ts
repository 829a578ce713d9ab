import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { tabsBeingOpenedInjectable } from "./tabs-being-opened.ts";

/** The services that kinds of tabs are declared with. Every tab host depends on it. */
export const tabKindsFeature = getFeature({
  id: "tab-kinds",
  register: (di) => di.register(tabsBeingOpenedInjectable),
  dependencies: [utilityFeature],
});
