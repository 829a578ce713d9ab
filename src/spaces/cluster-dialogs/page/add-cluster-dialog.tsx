/*
 * Draws the dialog that adds a cluster to a space, in two steps: a form for name and region, then
 * the command that installs the agent. Which step shows depends on the shared state alone, which
 * the outer component observes and hands down. The form calls the injected action with what was
 * entered and doesn't switch steps itself. The same command step also serves a cluster that exists
 * already but whose agent isn't connected.
 */
import { observer } from "mobx-react";
import { useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { ClusterConnectRegion, ClusterConnectRegionLabels } from "#spaces/catalog/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { useCopyInjectionToken } from "#ui/components/copying/contracts.ts";
import { CheckIcon, SpinnerIcon } from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { WindowDialog } from "#ui/components/modals/window-dialog.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Code } from "#ui/components/texts/code.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  type AddClusterDialogState,
  addClusterDialogStateInjectable,
  addClusterToSpaceInjectable,
  closeAddClusterDialogInjectable,
} from "./add-cluster.ts";

/**
 * Pairs each region with its label, such as `us` with "United States". A region added to the
 * contracts appears here by itself.
 */
const regions = Object.values(ClusterConnectRegion).map((value) => ({
  value,
  label: ClusterConnectRegionLabels[value],
}));

const Title = ({ spaceName }: { readonly spaceName: string | undefined }) => (
  <>
    Add Cluster to Space <b>{spaceName}</b>
  </>
);

/**
 * The name and region are kept in the component, not in the shared state. They are lost when the
 * form is unmounted, so the next form starts with an empty name and the US region.
 */
const Form = ({ state }: { readonly state: AddClusterDialogState }) => {
  const close = useInject(closeAddClusterDialogInjectable);
  const addCluster = useInject(addClusterToSpaceInjectable);
  const [name, setName] = useState("");
  const [region, setRegion] = useState<ClusterConnectRegion>(ClusterConnectRegion.US);
  const [nameId, regionId] = [useId(), useId()];
  // The name is trimmed on its way out, so " prod " is added as "prod" while the input keeps what
  // was typed.
  const [isAdding, add] = useAsyncTracking(() => addCluster(name.trim(), region));
  // Guards the button and submitting from the input alike. A name of blanks trims to "" and isn't
  // ready, and a second submission is held back while the first still runs.
  const isReady = name.trim() !== "" && !isAdding;

  return (
    <TitledModal
      title={<Title spaceName={state.selectedSpaceName} />}
      width={80}
      onClose={close}
      action={
        <PrimaryButton $enabled={isReady} $onClick={add}>
          Generate Command
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "l" }}
    >
      <P $font={{ lineHeight: "normal" }}>
        To share a Kubernetes cluster with your Space members an agent needs to be deployed to it.
        Complete the form below and generate a command you can run in your terminal to initiate the
        installation.
      </P>
      <Setting
        title="Cluster Name *"
        hint="This name will be used to identify the cluster in the Ostrel Spaces"
        inputId={nameId}
      >
        <Input
          id={nameId}
          theme="round-black"
          required
          autoFocus
          value={name}
          onChange={setName}
          onSubmit={() => isReady && add()}
        />
      </Setting>
      <Setting
        title="Region"
        hint="Region to Cluster Connect Server infrastructure. Choose a region which is geographically closest to the cluster."
        inputId={regionId}
      >
        <Select
          id={regionId}
          options={regions}
          value={region}
          onChange={(choice) => choice && setRegion(choice.value)}
        />
      </Setting>
    </TitledModal>
  );
};

/**
 * Shows a spinner until the command is there. A `clusterName` in the state marks a cluster that
 * was shared before: it becomes the title and adds the note on the agent, while a new cluster gets
 * the title with the space's name.
 */
const Command = ({ state }: { readonly state: AddClusterDialogState }) => {
  const { selectedSpaceName, clusterName, installCommand } = state;
  const close = useInject(closeAddClusterDialogInjectable);
  // The fallback only satisfies the type of the text to copy, as the button is disabled while
  // there is no command.
  const [isCopied, copy] = useInject(useCopyInjectionToken)(() => installCommand ?? "");

  // The button's key turns from "false" to "true" when the command arrives, which mounts the
  // button anew. `autoFocus` works only on mounting, and a disabled button can't take the focus,
  // so without the key the enabled button would be left unfocused.
  return (
    <TitledModal
      title={clusterName ?? <Title spaceName={selectedSpaceName} />}
      width={80}
      onClose={close}
      closeLabel="Close"
      action={
        <PrimaryButton
          key={String(installCommand !== undefined)}
          autoFocus
          $enabled={installCommand !== undefined}
          Icon={isCopied ? CheckIcon : undefined}
          $onClick={copy}
        >
          {isCopied ? "Copied" : "Copy Command"}
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "l" }}
    >
      <P $font={{ lineHeight: "normal" }}>
        {clusterName && <b>The agent isn't connected. </b>}
        Run this command in a terminal, with kubectl at the cluster that you share:
      </P>
      {installCommand === undefined ? (
        <Div $flex={{ horizontalAlign: "center" }}>
          <SpinnerIcon $size="xl" />
        </Div>
      ) : (
        <Code $style={{ whiteSpace: "pre-wrap", overflowWrap: "anywhere" }}>{installCommand}</Code>
      )}
    </TitledModal>
  );
};

/**
 * `observer` makes the read of the state below a subscription, so opening, closing and the arrival
 * of the command each render the dialog again. The form and the command need none of their own, as
 * they get the state as a prop.
 */
const AddClusterDialog = observer(() => {
  const state = useInject(addClusterDialogStateInjectable).get();
  const close = useInject(closeAddClusterDialogInjectable);

  // While the dialog is invisible this gives `false`, which React renders as nothing, and the form
  // is unmounted with its entries. `spaceWasCreated` picks the step: the command when it is true,
  // the form otherwise.
  return (
    state.isVisible && (
      <WindowDialog close={close} isForUserAlone>
        {state.spaceWasCreated ? <Command state={state} /> : <Form state={state} />}
      </WindowDialog>
    )
  );
});

/**
 * Adds the dialog to the children of the window's root, where it stays mounted and waits for the
 * state to make it visible. Whoever opens it changes that state and needs no reference to the
 * component.
 */
export const addClusterDialogInjectable = getInjectable({
  id: "add-cluster-to-space-modal",
  injectionToken: reactApplicationChildInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: () => AddClusterDialog,
});
