/*
 * Asks for feedback in a dialog and sends the answer as a telemetry event. The button in the top
 * bar calls a shared function, which opens the dialog, waits for its answer and sends it if there
 * is one. The dialog only collects text and knows nothing of telemetry.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Button } from "#ui/components/buttons/button.tsx";
import { FeedbackIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { P, TextArea } from "#ui/elements/elements.ts";
import { getTopBarItemInjectableBunch } from "#workspace/top-bar/contracts.ts";
import { sendFeedbackRequestedChannel } from "../contracts.ts";
import { sendFeedbackIsOfferedInjectable } from "../is-offered.ts";

/**
 * The dialog takes no arguments and answers with a string.
 */
export const sendFeedbackModalKind = getModalKind<[], string>()("send-feedback");

const SendFeedbackModal = () => {
  const respond = useRespondFromModal(sendFeedbackModalKind);
  const [text, setText] = useState("");
  // Trimmed once for both uses: text of spaces alone keeps the button disabled, and what is sent
  // has no blank edges.
  const feedback = text.trim();

  return (
    <TitledModal
      title="Send Feedback"
      width={80}
      onClose={() => respond()}
      action={
        <PrimaryButton $enabled={feedback !== ""} $onClick={() => respond(feedback)}>
          Send
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <P>What you write here goes straight to the developers of Ostrel.</P>
      <TextArea
        autoFocus
        aria-label="Feedback"
        placeholder="What works? What does not? What is missing?"
        rows={14}
        value={text}
        onChange={({ currentTarget }) => setText(currentTarget.value)}
        $width="full"
        $style={{ resize: "vertical" }}
      />
    </TitledModal>
  );
};

export const sendFeedbackModalBunch = getModalInjectableBunch({
  kind: sendFeedbackModalKind,
  Component: SendFeedbackModal,
  // Closing without an answer counts as undefined, which the sender below takes as nothing to
  // send.
  onClose: () => undefined,
});

export const openSendFeedbackModalInjectable = getModalOpenerInjectable(sendFeedbackModalKind);

/** Asks the user for feedback, unless that question is open already, and sends it to the makers. */
export const sendFeedbackInjectable = make("send-feedback", (di) => {
  const openModal = di.inject(openSendFeedbackModalInjectable);
  // Kept outside the returned function, so that all calls of that function share it.
  let isOpen = false;

  return async (): Promise<void> => {
    if (isOpen) {
      return;
    }

    // Set before the first await, so a second call made right after the first already finds it and
    // returns.
    isOpen = true;

    try {
      const feedback = await openModal();

      if (feedback) {
        // Senders are optional: with none registered, `send` is undefined, the call is skipped and
        // the text goes nowhere. With several, only the first gets the event.
        const [send] = di.injectMany(sendTelemetryEventInjectionToken);
        await (await send)?.({
          name: "user-feedback",
          action: "send",
          userInteraction: true,
          params: { feedback },
        });
      }
    } finally {
      // Also runs when opening or sending fails; otherwise the dialog could not be opened again.
      // As sending is awaited above, a new question has to wait until that is over.
      isOpen = false;
    }
  };
});

export const sendFeedbackRequestedListener = getWindowRequestListenerInjectableBunch({
  id: "send-feedback-requested",
  channel: sendFeedbackRequestedChannel,
  windows: ["application"],
  handler: { instantiate: (di) => () => () => void di.inject(sendFeedbackInjectable)()() },
});

const SendFeedbackButton = observer(() => {
  const sendFeedback = useInject(sendFeedbackInjectable);

  // Read inside an observer, so the button appears and disappears as telemetry is switched. The
  // hook stands before the condition and thus runs on every render, as React demands.
  return (
    useInject(sendFeedbackIsOfferedInjectable).get() && (
      <Button
        plain
        $flex={{ verticalAlign: "center", gap: "xs" }}
        $onClick={() => void sendFeedback()}
      >
        <FeedbackIcon $size="m" />
        Send Feedback
      </Button>
    )
  );
});

export const sendFeedbackTopBarItemBunch = getTopBarItemInjectableBunch({
  id: "send-feedback-top-bar-item",
  side: "right",
  orderNumber: 45,
  Component: SendFeedbackButton,
});
