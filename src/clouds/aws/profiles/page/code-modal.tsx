import { useEffect, useRef, useState } from "react";
import { assumeAwsRoleWithMfaChannel } from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import type { InputHandle } from "#ui/components/inputs/input-props.ts";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, P } from "#ui/elements/elements.ts";

export const isCode = (text: string) => /^\d{6}$/.test(text);

/** Takes the six digits that a device shows, and nothing else. */
export const CodeInput = ({
  code,
  onChange,
  onSubmit,
  failure,
  autoFocus = false,
}: {
  readonly code: string;
  readonly onChange: (code: string) => void;
  readonly onSubmit?: () => void;
  readonly failure: string | undefined;
  readonly autoFocus?: boolean;
}) => {
  const input = useRef<InputHandle>(null);

  useEffect(() => {
    if (failure) {
      input.current?.select();
    }
  }, [failure]);

  return (
    <Div $flex={{ direction: "vertical", gap: "xs" }}>
      <Input
        ref={input}
        theme="round-black"
        autoFocus={autoFocus}
        aria-label="MFA code"
        placeholder="MFA code"
        inputMode="numeric"
        autoComplete="one-time-code"
        value={code}
        onChange={(text) => onChange(text.replace(/\D/g, "").slice(0, 6))}
        onSubmit={() => onSubmit?.()}
      />
      {failure && (
        <Div role="alert" $color="critical" $font={{ size: "xs", lineHeight: "normal" }}>
          {failure}
        </Div>
      )}
    </Div>
  );
};

/** Answers true once the profile has its credentials. */
const codeModalKind = getModalKind<[profileName: string], true>()("aws-mfa-code");

const CodeDialog = ({ input: [profileName] }: ModalProps<[profileName: string]>) => {
  const respond = useRespondFromModal(codeModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const [code, setCode] = useState("");
  const [failure, setFailure] = useState<string>();

  const [isSubmitting, submit] = useAsyncTracking(async () => {
    setFailure(undefined);
    const assumed = await request(assumeAwsRoleWithMfaChannel, { profileName, tokenCode: code });

    if (assumed.isOk) {
      respond(true);
    } else {
      setFailure(assumed.error.message);
    }
  });

  const isReady = isCode(code) && !isSubmitting;

  return (
    <TitledModal
      title="MFA code required"
      onClose={respond}
      action={
        <PrimaryButton $enabled={isReady} $onClick={submit}>
          {isSubmitting ? "Submitting…" : "Submit"}
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
      $font={{ lineHeight: "normal" }}
    >
      <P>
        Enter the 6-digit code from the MFA device of profile <b>{profileName}</b>.
      </P>
      <CodeInput
        autoFocus
        code={code}
        onChange={setCode}
        failure={failure}
        onSubmit={() => void (isReady && submit())}
      />
    </TitledModal>
  );
};

export const codeModal = getModalInjectableBunch({
  kind: codeModalKind,
  Component: CodeDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openCodeModalInjectable = getModalOpenerInjectable(codeModalKind);
