import { getFeature } from "#core/container/features/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { ModalQueue } from "./modal-queue.tsx";

/** Shown by the window's root, which depends on it. */
export const modalQueueFeature = getFeature({
  id: "modal-queue",
  register: (di) => di.register(ModalQueue),
  dependencies: [errorBoundaryFeature, modalFeature],
});
