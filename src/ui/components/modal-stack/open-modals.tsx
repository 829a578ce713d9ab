/*
 * Draws one dialog for each entry of the window's modal stack, in the order of the stack. A dialog
 * looks up whether its modal is still registered under its kind, and shows either the modal's own
 * component or a short notice with a Close button. Answers go through the entry's `respond`, which
 * takes the entry off the stack and thereby removes the dialog.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ModalContainer, ModalContent, ModalFooter } from "#ui/components/modals/frame.tsx";
import { WindowDialog } from "#ui/components/modals/window-dialog.tsx";
import { tellOfContributionFailureInjectable } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";
import { contextForRespondingFromModal, presentableModalInjectionToken } from "./contracts.ts";
import { type ModalStackEntry, modalStackInjectable } from "./modal-stack.ts";

/**
 * Takes the place of content that can't be shown. The button calls `onClose` without the click
 * event, because `respond` is passed here and would take the event for the answer.
 */
const ModalUnavailable = ({
  reason,
  onClose,
}: {
  readonly reason: string;
  readonly onClose: () => void;
}) => (
  <ModalContainer>
    <ModalContent $color="textHighlight">{reason}</ModalContent>
    <ModalFooter>
      <PlainButton autoFocus $onClick={() => onClose()}>
        Close
      </PlainButton>
    </ModalFooter>
  </ModalContainer>
);

const PresentedModal = observer(({ entry }: { readonly entry: ModalStackEntry }) => {
  const { input, kind, kindId, modal, respond } = entry;
  const presentable = useInject(computedInjectMaybeInjectionToken)(
    presentableModalInjectionToken.for(kindId),
  );
  // Read while rendering, so that the observer draws again when the registration comes or goes.
  const isAvailable = presentable.get() !== undefined;
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);

  // Decides what a try to leave the modal does. One that is unavailable is answered with
  // undefined, so it can't get stuck. An available one is answered with what its `onClose`
  // returns, and stays open if it has none.
  const turnAway = () => {
    if (!isAvailable) {
      respond();
    } else if (modal.onClose) {
      respond(modal.onClose());
    }
  };

  return (
    <WindowDialog
      close={turnAway}
      closesByClickBeside={modal.closesByClickBeside}
      isForUserAlone={modal.isForUserAlone}
    >
      <contextForRespondingFromModal.Provider value={{ kind, respond }}>
        {isAvailable ? (
          <FailureBoundary
            fallback={<Spinner $size="xl" $margin="l" />}
            onFailure={(error) => tellOfFailure(error, { surface: "modal", id: kindId })}
            renderFailure={() => (
              <ModalUnavailable reason="This dialog could not be shown." onClose={respond} />
            )}
          >
            <modal.Component input={input as never} />
          </FailureBoundary>
        ) : (
          <ModalUnavailable reason="This dialog is no longer available." onClose={respond} />
        )}
      </contextForRespondingFromModal.Provider>
    </WindowDialog>
  );
});

/** All modals that are open in the window, each above the one before it. */
export const OpenModals = getInjectableComponent({
  id: "open-modals",
  Component: observer(() => {
    const { entries } = useInject(modalStackInjectable);

    // Keyed by id, so that a modal coming or going above leaves the state of the others alone.
    return entries.map((entry) => <PresentedModal key={entry.id} entry={entry} />);
  }),
});
