import { getFeature } from "#core/container/features/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { modalStackInjectable, presentModalInjectable } from "./modal-stack.ts";
import { OpenModals } from "./open-modals.tsx";

/** Lets features ask the user something in a modal. Shown by the window's root, which depends on it. */
export const modalStackFeature = getFeature({
  id: "modal-stack",
  register: (di) => di.register(modalStackInjectable, OpenModals, presentModalInjectable),
  dependencies: [buttonFeature, elementComponentFeature, errorBoundaryFeature, modalFeature],
});
