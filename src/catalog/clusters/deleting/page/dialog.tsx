/*
 * Shows the modal that confirms the deletion of a cluster. The facts about the cluster and its
 * kubeconfig come in as the modal's input and don't change, while the choice of the next current
 * context lives in the component's own state. Remove joins the two, waits for the deletion and
 * then closes the modal.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { DangerButton } from "#ui/components/buttons/action-buttons.tsx";
import { LabelledCheckbox } from "#ui/components/inputs/labelled-checkbox.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { deleteClusterInjectable } from "./delete-cluster.ts";

/** The facts that the user is to know before a cluster goes. */
export type Deletion = {
  readonly clusterId: string;
  readonly kubeConfigPath: string;
  readonly contextName: string;
  /** Whether the kubeconfig was pasted, and so belongs to the application. */
  readonly isInternal: boolean;
  /**
   * Whether the kubeconfig names this context as its current one. If so, the user can't opt out of
   * choosing another where there is one.
   */
  readonly isCurrent: boolean;
  /**
   * Leaves out the context to be deleted, so it is empty when that is the last one.
   */
  readonly otherContexts: readonly string[];
};

/**
 * Ties the modal to its opener: both use this kind, which also fixes the type of the input.
 */
export const deleteClusterModalKind = getModalKind<[deletion: Deletion]>()("delete-cluster");

/**
 * The first match wins. An internal kubeconfig comes before all else, and a last context before a
 * current one, because the text for the current one speaks of a drop-down that needs other
 * contexts.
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

const DeleteClusterDialog = observer(({ input: [deletion] }: ModalProps<[deletion: Deletion]>) => {
  const { clusterId, kubeConfigPath, isInternal, isCurrent, otherContexts } = deletion;
  const respond = useRespondFromModal(deleteClusterModalKind);
  const deleteCluster = useInject(deleteClusterInjectable);
  const name = useInject(shownClusterInjectionToken, clusterId).name.get();
  // Starts ticked for the current context, whose checkbox is disabled and so stays ticked. For any
  // other context, switching is optional and starts unticked.
  const [isSwitching, setIsSwitching] = useState(isCurrent);
  const [newCurrentContext, setNewCurrentContext] = useState<string>();
  // Governs the drop-down, the Remove button and what is passed on. Deleting current "a" beside
  // "b" gives true, and Remove waits for a choice. If "a" is the only context, it is false despite
  // the tick, and Remove is enabled at once.
  const mustChoose = otherContexts.length > 0 && isSwitching;

  return (
    <TitledModal
      title="Delete Cluster from Local Kubeconfig"
      onClose={respond}
      autoFocus
      action={
        <DangerButton
          $enabled={!mustChoose || newCurrentContext !== undefined}
          $onClick={async () => {
            // The choice is dropped unless it is due: picking "b" and then unticking the box
            // leaves "b" in the state, but passes undefined.
            await deleteCluster({
              ...deletion,
              newCurrentContext: mustChoose ? newCurrentContext : undefined,
            });
            // Reached as well when the deletion reported a failure or the user refused to close
            // tabs, since deleteCluster then resolves normally. The modal closes in these cases
            // too.
            respond();
          }}
        >
          Remove
        </DangerButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      {isInternal ? (
        <P $font={{ forceWrap: true }}>
          Delete the <b>{name}</b> context from Ostrel's internal kubeconfig?
        </P>
      ) : (
        <P $font={{ forceWrap: true }}>
          Are you sure you want to remove this cluster’s context (<b>{name}</b>) from its kubeconfig
          (<b>{kubeConfigPath}</b>)?
        </P>
      )}
      <P>{getWarning(deletion)}</P>
      {otherContexts.length > 0 && (
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <LabelledCheckbox
            label="Select current-context"
            checked={isSwitching}
            $enabled={!isCurrent}
            $onClick={() => setIsSwitching(!isSwitching)}
          />
          {!isCurrent && "(optional)"}
        </Div>
      )}
      {mustChoose && (
        <Select
          id="delete-cluster-input"
          placeholder="Select new context..."
          options={otherContexts}
          value={newCurrentContext}
          onChange={(option) => setNewCurrentContext(option?.value)}
        />
      )}
    </TitledModal>
  );
});

export const deleteClusterModal = getModalInjectableBunch({
  kind: deleteClusterModalKind,
  Component: DeleteClusterDialog,
  // The opener uses no answer of the modal, so there is none to give.
  onClose: () => undefined,
});
