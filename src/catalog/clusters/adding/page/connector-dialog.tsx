/*
 * Shows the connector for local kubeconfigs in a modal of its own and provides the injectable that
 * opens it.
 */
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { LocalKubeconfigsConnector } from "./connector.tsx";

const watchedKubeconfigsModalKind = getModalKind()("watched-kubeconfigs");

const WatchedKubeconfigsDialog = () => {
  // Passed to the frame as its close handler, so closing the frame is what answers the modal.
  const respond = useRespondFromModal(watchedKubeconfigsModalKind);

  return (
    <TitledModal
      title="Watched Kubeconfigs"
      width={100}
      onClose={respond}
      closeLabel="Close"
      autoFocus
    >
      <LocalKubeconfigsConnector uiOrigin="watched-kubeconfigs-dialog" />
    </TitledModal>
  );
};

export const watchedKubeconfigsModal = getModalInjectableBunch({
  kind: watchedKubeconfigsModalKind,
  Component: WatchedKubeconfigsDialog,
  // There is nothing to report back from this dialog, so closing it yields undefined.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openWatchedKubeconfigsModalInjectable = getModalOpenerInjectable(
  watchedKubeconfigsModalKind,
);
