/*
 * Contributes the confirm dialog, the open modals and the modal queue as children of a window.
 * Each injectable gives the component itself and not an element, so the window can draw it inside
 * an error boundary of its own, in its place among the other children by id.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { ModalQueue } from "#ui/components/modal-queue/modal-queue.tsx";
import { OpenModals } from "#ui/components/modal-stack/open-modals.tsx";
import { ControlledConfirmDialog } from "#ui/components/modals/confirm-dialog.tsx";
import { reactApplicationChildInjectionToken } from "../contracts.ts";

// What the kit shows above everything else in a window

export const confirmDialogInWindowInjectable = getInjectable({
  id: "controlled-confirm-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => ControlledConfirmDialog,
});

export const openModalsInWindowInjectable = getInjectable({
  id: "open-modals-in-window",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => OpenModals,
});

export const modalQueueInWindowInjectable = getInjectable({
  id: "modal-queue-in-window",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => ModalQueue,
});
