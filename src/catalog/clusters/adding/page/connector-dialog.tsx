import { getInjectable2 } from "#core/container/injectable.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  openModalInjectionToken,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import {
  ModalContainer,
  ModalContent,
  ModalFooter,
  ModalHeader,
} from "#ui/components/modals/frame.tsx";
import { LocalKubeconfigsConnector } from "./connector.tsx";

export const watchedKubeconfigsModalKind = getModalKind()("watched-kubeconfigs");

const WatchedKubeconfigsDialog = () => {
  const respond = useRespondFromModal(watchedKubeconfigsModalKind);

  return (
    <ModalContainer $style={{ width: "calc(var(--unit) * 100)" }}>
      <ModalHeader onClose={respond}>Watched Kubeconfigs</ModalHeader>
      <ModalContent>
        <LocalKubeconfigsConnector uiOrigin="watched-kubeconfigs-dialog" />
      </ModalContent>
      <ModalFooter>
        <PlainButton autoFocus $onClick={() => respond()}>
          Close
        </PlainButton>
      </ModalFooter>
    </ModalContainer>
  );
};

export const watchedKubeconfigsModal = getModalInjectableBunch({
  kind: watchedKubeconfigsModalKind,
  Component: WatchedKubeconfigsDialog,
  onClose: () => undefined,
});

export const openWatchedKubeconfigsModalInjectable = getInjectable2({
  id: "open-watched-kubeconfigs-modal",
  consumptions: [openModalInjectionToken],
  instantiate: (di) =>
    di.inject(openModalInjectionToken.for(watchedKubeconfigsModalKind).for(di.scopeIds)),
});
