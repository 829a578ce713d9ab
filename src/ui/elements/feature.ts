import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { focusOutlineStylesheet } from "./focus-outline.ts";
import { onRightTriggerInjectable } from "./on-right-trigger.ts";
import { pluginStylesheets } from "./plugins.ts";

/** Brings the styles of the elements into the page. Whoever draws with elements depends on it. */
export const elementComponentFeature = getFeature({
  id: "element-component",
  register: (di) =>
    di.register(onRightTriggerInjectable, focusOutlineStylesheet, ...pluginStylesheets),
  dependencies: [varsFeature],
});
