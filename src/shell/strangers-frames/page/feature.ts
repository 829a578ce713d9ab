import { getFeature } from "#core/container/features/feature.ts";
import { openStrangersFrameInjectable } from "./open-frame.ts";

/** Lets scripts of strangers run where they reach nothing of ours. */
export const strangersFramesFeature = getFeature({
  id: "strangers-frames",
  register: (di) => di.register(openStrangersFrameInjectable),
});
