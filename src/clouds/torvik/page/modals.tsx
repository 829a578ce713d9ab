/*
 * Shows two dialogs, one for adding a Torvik cluster and one for signing in to it again. Each has
 * a kind that ties its parts together: the component is registered under it, the opener is made
 * from it, and the dialog responds through it. The forms inside make the requests, while the
 * dialogs only announce a success and close.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { ModalContainer, ModalContent, ModalHeader } from "#ui/components/modals/frame.tsx";
import { TorvikAddClusterForm } from "./add-form.tsx";
import { TorvikReAuthenticateForm } from "./re-authenticate-form.tsx";

const width = { width: "calc(var(--unit) * 55)" };

const addModalKind = getModalKind()("add-torvik-cluster");

const AddClusterDialog = () => {
  const respond = useRespondFromModal(addModalKind);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);

  return (
    <ModalContainer $style={width}>
      <ModalHeader onClose={respond}>Add Torvik cluster</ModalHeader>
      <ModalContent>
        <TorvikAddClusterForm
          onCancel={respond}
          onAdded={() => {
            // Runs only once the form reports success. Cancelling and the header's close button
            // call respond alone, so they close the dialog without a notification.
            showSuccess("Torvik cluster added");
            respond();
          }}
        />
      </ModalContent>
    </ModalContainer>
  );
};

export const addTorvikClusterModal = getModalInjectableBunch({
  kind: addModalKind,
  Component: AddClusterDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openAddTorvikClusterModalInjectable = getModalOpenerInjectable(addModalKind);

/**
 * The dialog takes these apart by position. All three are strings, so the type checker does not
 * notice when an opener passes them in another order.
 */
type Input = [clusterId: string, clusterUrl: string, username: string];

const signInModalKind = getModalKind<Input>()("sign-in-to-torvik-cluster");

const SignInDialog = ({ input: [clusterId, clusterUrl, username] }: ModalProps<Input>) => {
  const respond = useRespondFromModal(signInModalKind);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);

  return (
    <ModalContainer $style={width}>
      <ModalHeader onClose={respond}>Sign in again</ModalHeader>
      <ModalContent>
        <TorvikReAuthenticateForm
          clusterId={clusterId}
          clusterUrl={clusterUrl}
          knownUsername={username}
          onCancel={respond}
          onUpdated={() => {
            // Nothing here reconnects the cluster, so the message leaves that to the user.
            showSuccess("Signed in. Reconnect to the cluster to use it.");
            respond();
          }}
        />
      </ModalContent>
    </ModalContainer>
  );
};

export const signInToTorvikClusterModal = getModalInjectableBunch({
  kind: signInModalKind,
  Component: SignInDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openSignInToTorvikClusterModalInjectable = getModalOpenerInjectable(signInModalKind);
