/*
 * Draws the dialog for deleting a cluster from the deletion that an observable box holds. The
 * dialog is open while the box has a value, and Cancel empties it. Choices about the next current
 * context are written back into the same box, so the Remove button and the deletion itself read
 * what the user sees.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { DangerButton, PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { type Deletion, deleteClusterInjectable, deletionInjectable } from "./dialog.ts";

/**
 * The order of the checks matters. An internal kubeconfig gets its own text whatever its contexts
 * are, and the last context is handled before the current one: with no other contexts, even a
 * current one must not point the user to a drop-down that isn't drawn.
 */
const getWarning = ({ isInternal, isCurrent, otherContexts }: Deletion) => {
  if (isInternal) {
    return "Are you sure you want to delete it? It can be re-added through the copy/paste mechanism.";
  }

  if (otherContexts.length === 0) {
    return "This will remove the last context in kubeconfig. There will be no active context.";
  }

  return isCurrent
    ? "This will remove active context in kubeconfig. Use drop down below to\u00a0select a\u00a0different one."
    : "The contents of kubeconfig file will be changed!";
};

const ContextSwitch = observer(({ deletion }: { readonly deletion: Deletion }) => {
  const state = useInject(deletionInjectable);
  const { isCurrent, otherContexts, newCurrentContext, showContextSwitch } = deletion;
  // Puts a new object into the box instead of changing the old one, because the box is shallow and
  // observes only its own replacement.
  const change = (changes: Partial<Deletion>) =>
    runInAction(() => state.set({ ...deletion, ...changes }));
  // For the current context the switch stays shown: true || … is true. For another one it flips:
  // false || !false shows it, false || !true hides it. Hiding keeps the chosen name in the box,
  // but the deletion then ignores it.
  const toggle = () => change({ showContextSwitch: isCurrent || !showContextSwitch });

  return (
    <>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <Checkbox
          checked={showContextSwitch}
          $enabled={!isCurrent}
          $onClick={toggle}
          aria-label="Select current-context"
        />
        <Span $font={{ bold: "600" }}>Select current-context</Span>
        {!isCurrent && "(optional)"}
      </Div>
      {showContextSwitch && (
        <Select
          id="delete-cluster-input"
          placeholder="Select new context..."
          options={otherContexts}
          value={newCurrentContext}
          onChange={(option) => change({ newCurrentContext: option?.value ?? "" })}
        />
      )}
    </>
  );
});

/**
 * Remove is enabled with no other contexts, with the switch hidden, or with a name chosen.
 * Deleting the current context "a" beside "b" starts disabled and is enabled once "b" is picked.
 * The first condition matters for a sole current context, whose switch counts as shown though
 * there is nothing to choose.
 */
const OpenDialog = observer(({ deletion }: { readonly deletion: Deletion }) => {
  const state = useInject(deletionInjectable);
  // Empties the box itself when it ends, so the button doesn't call close.
  const deleteCluster = useInject(deleteClusterInjectable);
  const name = useInject(shownClusterInjectionToken, deletion.clusterId).name.get();
  const { isInternal, kubeConfigPath, otherContexts, newCurrentContext, showContextSwitch } =
    deletion;
  const close = () => runInAction(() => state.set(undefined));

  return (
    <Dialog isOpen close={close}>
      <DialogHeader onClose={close}>Delete Cluster from Local Kubeconfig</DialogHeader>
      <DialogContent $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
        {isInternal ? (
          <P $font={{ forceWrap: true }}>
            Delete the <b>{name}</b> context from Ostrel's internal kubeconfig?
          </P>
        ) : (
          <P $font={{ forceWrap: true }}>
            Are you sure you want to remove this cluster’s context (<b>{name}</b>) from its
            kubeconfig (<b>{kubeConfigPath}</b>)?
          </P>
        )}
        <P>{getWarning(deletion)}</P>
        {otherContexts.length > 0 && <ContextSwitch deletion={deletion} />}
      </DialogContent>
      <DialogFooter>
        <PlainButton $onClick={close}>Cancel</PlainButton>
        <DangerButton
          $enabled={otherContexts.length === 0 || !showContextSwitch || newCurrentContext !== ""}
          $onClick={() => deleteCluster(deletion)}
        >
          Remove
        </DangerButton>
      </DialogFooter>
    </Dialog>
  );
});

/**
 * Stays mounted and renders nothing while the box is empty, which lets OpenDialog count on having
 * a deletion.
 */
const DeleteClusterDialog = observer(() => {
  const deletion = useInject(deletionInjectable).get();

  return deletion && <OpenDialog deletion={deletion} />;
});

export const deleteClusterDialogInjectable = getInjectable({
  id: "delete-cluster-dialog",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => DeleteClusterDialog,
});
