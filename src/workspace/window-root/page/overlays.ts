import { getInjectable } from "#core/container/injectable.ts";
import { ControlledConfirmDialog } from "#ui/components/modals/confirm-dialog.tsx";
import { reactApplicationChildInjectionToken } from "../contracts.ts";

// What the kit shows above everything else in a window

export const confirmDialogInWindowInjectable = getInjectable({
  id: "controlled-confirm-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => ControlledConfirmDialog,
});
