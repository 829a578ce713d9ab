import { getFeature } from "#core/container/features/feature.ts";
import { installUpdateInjectable } from "./contracts.ts";

/** Lets every window have a newer version installed. */
export const updatesFeature = getFeature({
  id: "updates",
  register: (di) => di.register(installUpdateInjectable),
});
