/*
 * Registers the view of the notifications and the operations on them, along with the features for
 * the window root, elements, icons and timers that they build on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as notifications from "./notifications.tsx";
import * as operations from "./operations.ts";

/** Short messages over what a window shows. */
export const notificationsFeature = getFeature({
  id: "notifications",
  // Both modules belong together, as the view injects its stacks from the operations.
  register: (di) => registerInjectablesFromModules(di, [notifications, operations]),
  dependencies: [elementComponentFeature, iconFeature, reactApplicationFeature, timersFeature],
});
