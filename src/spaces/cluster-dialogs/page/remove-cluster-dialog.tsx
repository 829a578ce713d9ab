import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { useCopyInjectionToken } from "#ui/components/copying/contracts.ts";
import { CheckIcon, SpinnerIcon } from "#ui/components/icons/named-icons.tsx";
import {
  ModalContainer,
  ModalContent,
  ModalFooter,
  ModalHeader,
} from "#ui/components/modals/frame.tsx";
import { WindowDialog } from "#ui/components/modals/window-dialog.tsx";
import { Code } from "#ui/components/texts/code.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { getCleanUpCommand } from "../shell-commands.ts";
import {
  closeRemoveClusterDialogInjectable,
  isRemovingDisabledInjectable,
  removeClusterDialogStateInjectable,
  removeClusterFromSpaceInjectable,
} from "./remove-cluster.ts";

const Content = observer(() => {
  const { clusterName, spaceTitle, isRemoving } = useInject(
    removeClusterDialogStateInjectable,
  ).get();
  const isDisabled = useInject(isRemovingDisabledInjectable).get();
  const close = useInject(closeRemoveClusterDialogInjectable);
  const remove = useInject(removeClusterFromSpaceInjectable);
  const isWindows = useInject(isWindowsInjectionToken);
  const command = getCleanUpCommand(isWindows ? "powershell" : "posix");
  const [isCopied, copy] = useInject(useCopyInjectionToken)(() => command);

  return (
    <ModalContainer $style={{ width: "calc(var(--unit) * 80)" }}>
      <ModalHeader onClose={close}>Remove Cluster from Space</ModalHeader>
      <ModalContent $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
        <P>
          Are you sure you want to remove the cluster <b>{clusterName}</b> from the Space{" "}
          <b>{spaceTitle}</b>?
        </P>
        <P>
          Note that the operation will remove the cluster from the Ostrel Spaces, but it will not
          automatically delete the agent deployment from your cluster.
        </P>
        <P>
          Copy the command below and run it in your cluster to clean all resources related to Ostrel
          Spaces agent:
        </P>
        <Code>{command}</Code>
      </ModalContent>
      <ModalFooter>
        <Div $flex $flexChild>
          {/* It takes the focus again from "Yes", which can be pressed only once. */}
          <PlainButton key={String(isDisabled)} autoFocus $onClick={close}>
            Close
          </PlainButton>
        </Div>
        <PlainButton Icon={isCopied ? CheckIcon : undefined} $onClick={() => !isCopied && copy()}>
          {isCopied ? "Copied" : "Copy Command"}
        </PlainButton>
        <PrimaryButton
          $enabled={!isDisabled}
          aria-busy={isRemoving}
          Icon={isRemoving ? SpinnerIcon : undefined}
          $onClick={remove}
        >
          Yes
        </PrimaryButton>
      </ModalFooter>
    </ModalContainer>
  );
});

const RemoveClusterDialog = observer(() => {
  const close = useInject(closeRemoveClusterDialogInjectable);

  return (
    useInject(removeClusterDialogStateInjectable).get().visible && (
      <WindowDialog close={close}>
        <Content />
      </WindowDialog>
    )
  );
});

export const removeClusterDialogInjectable = getInjectable({
  id: "remove-cluster-from-space-modal",
  injectionToken: reactApplicationChildInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: () => RemoveClusterDialog,
});
