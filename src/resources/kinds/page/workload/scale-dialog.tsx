/*
 * Shows the dialog that sets the number of replicas, driven by observable state shared through the
 * container. The outer component watches that state and mounts the inner one while there is
 * something to scale. Buttons and slider write the desired number to a second box, and submitting
 * sends it to the cluster. Closing means clearing the first box, which unmounts the dialog.
 */
import { clamp } from "es-toolkit";
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Slider } from "#ui/components/controls/slider.tsx";
import { Icon } from "#ui/components/icons/icon.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  type Scaling,
  scaleDialogDesiredReplicasStateInjectable,
  scaleDialogStateInjectable,
  scaleKubeObjectInjectable,
  scaleMaxInjectable,
} from "./scaling.ts";

/**
 * The current number is the one read when the dialog was opened and doesn't follow the cluster
 * afterwards. Scaling is enabled once the desired number differs from it. The warning needs both a
 * small start and a big goal: from 5 to 95 it shows, from 10 to 95 it doesn't.
 */
const OpenDialog = observer(({ scaling }: { readonly scaling: Scaling }) => {
  const { clusterId, object, currentReplicas } = scaling;
  const state = useInject(scaleDialogStateInjectable);
  const desiredReplicas = useInject(scaleDialogDesiredReplicasStateInjectable);
  const max = useInject(scaleMaxInjectable).get();
  const scale = useInject(scaleKubeObjectInjectable, clusterId);
  const showError = useInject(showErrorNotificationInjectionToken);
  const desired = desiredReplicas.get();
  // Both icons and the slider go through here, which keeps the number within 0 and max. With a max
  // of 100, a step up from 100 stays at 100, and a step down from 0 stays at 0.
  const setDesired = (replicas: number) =>
    runInAction(() => desiredReplicas.set(clamp(replicas, 0, max)));
  // Only the scaling is cleared. The desired number stays in its box until the next opening
  // overwrites it.
  const close = () => runInAction(() => state.set(undefined));

  const submit = async () => {
    // The outcome is a result to look at, not an exception to catch. On failure the dialog stays
    // open with the chosen number, so that the user can try again.
    const scaled = await scale(object.selfLink, desired);

    if (scaled.isOk) {
      close();
    } else {
      showError(`Failed to scale ${object.kind}: ${formatUnknownError(scaled.error)}`);
    }
  };

  return (
    <Dialog isOpen close={close}>
      <DialogHeader onClose={close}>
        Scale {object.kind} <b>{object.getScopedName()}</b>
      </DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "m" }}>
        <P $font={{ bold: true }}>Current replica scale: {currentReplicas}</P>
        <P>Desired number of replicas: {desired}</P>
        <Div $flex={{ verticalAlign: "center", gap: "s" }}>
          <Icon
            material="remove_circle_outline"
            aria-label="Fewer"
            onClick={() => setDesired(desired - 1)}
          />
          <Slider value={desired} max={max} onChange={setDesired} />
          <Icon
            material="add_circle_outline"
            aria-label="More"
            onClick={() => setDesired(desired + 1)}
          />
        </Div>
        {currentReplicas < 10 && desired > 90 && (
          <Div
            $flex={{ verticalAlign: "center", horizontalAlign: "center", gap: "xxs" }}
            $color="warning"
            $font={{ size: "xs" }}
          >
            <Icon smallest material="warning" />
            High number of replicas may cause cluster performance issues
          </Div>
        )}
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <PrimaryButton $enabled={desired !== currentReplicas} $onClick={submit}>
          Scale
        </PrimaryButton>
      </DialogFooter>
    </Dialog>
  );
});

/**
 * Being an observer, it renders again when the box is filled or cleared. Hooks of the inner
 * component run only while there is a scaling, which is why that one can take it as a required
 * prop.
 */
const ScaleDialog = observer(() => {
  const scaling = useInject(scaleDialogStateInjectable).get();

  return scaling && <OpenDialog scaling={scaling} />;
});

export const scaleDialogInjectable = getInjectable({
  id: "scale-dialog-component",
  injectionToken: reactApplicationChildInjectionToken,
  // Gives the component itself, not an element, so whoever collects the application's children
  // renders it.
  instantiate: () => ScaleDialog,
});
