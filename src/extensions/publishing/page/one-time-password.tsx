/*
 * Shows a modal with one text field and hands the trimmed code to its owner, by button or by
 * Enter. It runs no npm itself: the owner starts the publish again with the code, and sets
 * `retried` when an earlier code was refused.
 */
import { useState } from "react";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { TextInput } from "#ui/components/inputs/text-input.tsx";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { P } from "#ui/elements/elements.ts";

/** Asks for the code that npm wants to have before it publishes. */
export const OneTimePassword = ({
  retried,
  onCancel,
  onSubmit,
}: {
  readonly retried: boolean;
  readonly onCancel: () => void;
  readonly onSubmit: (password: string) => void;
}) => {
  const [password, setPassword] = useState("");
  // Spaces around a pasted code are dropped, so "123456 " is submitted as "123456". The field
  // itself keeps what was typed.
  const code = password.trim();

  return (
    <TitledModal
      title="Enter your one-time password"
      onClose={onCancel}
      action={
        <PrimaryButton $enabled={code !== ""} $onClick={() => onSubmit(code)}>
          Publish
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      <P>
        Your npm account asks for a code from your authenticator app to publish. Enter the code it
        shows now.
      </P>
      {retried && (
        <Notice>
          npm did not take that code. It may have expired: codes change every 30 seconds.
        </Notice>
      )}
      <TextInput
        autoFocus
        aria-label="One-time password"
        inputMode="numeric"
        autoComplete="one-time-code"
        placeholder="123456"
        value={password}
        onChange={({ target }) => setPassword(target.value)}
        onKeyDown={({ key }) => {
          // Enter doesn't pass through the button, so the check for a blank code has to be
          // repeated here.
          if (key === "Enter" && code) {
            onSubmit(code);
          }
        }}
      />
    </TitledModal>
  );
};
