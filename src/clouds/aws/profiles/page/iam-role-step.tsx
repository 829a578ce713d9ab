import { useEffect, useState } from "react";
import {
  createIamRoleAwsProfileChannel,
  listAwsProfilesChannel,
  type MfaFailure,
} from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { inputValidator } from "#ui/components/inputs/validators.ts";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { addAwsProfileModalKind, type OfScreen } from "./add-modal-kind.ts";
import { showNewAwsProfileInjectable } from "./after-adding.ts";
import { CodeInput, isCode } from "./code-modal.tsx";

const roleArnValidator = inputValidator({
  message: "Like arn:aws:iam::111122223333:role/name",
  validate: (text) => /^arn:aws[^:]*:iam::\d{12}:role\/\S+$/.test(text.trim()),
});

/** Older devices have a serial number in its place. */
const mfaDeviceValidator = inputValidator({
  message: "Like arn:aws:iam::111122223333:mfa/name",
  validate: (text) => /^(?:arn:aws[^:]*:iam::\d{12}:mfa\/\S+|\w{9,})?$/.test(text.trim()),
});

export const IamRoleStep = ({ uiOrigin }: OfScreen) => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showNewProfile = useInject(showNewAwsProfileInjectable);
  const tell = useInject(tellTelemetryInjectionToken);
  const [profileNames, setProfileNames] = useState<readonly string[]>([]);
  const [profileName, setProfileName] = useState("");
  const [roleArn, setRoleArn] = useState("");
  const [sessionName, setSessionName] = useState("");
  const [mfaSerial, setMfaSerial] = useState("");
  const [tokenCode, setTokenCode] = useState("");
  const [mfaFailure, setMfaFailure] = useState<MfaFailure>();

  useEffect(() => {
    void request(listAwsProfilesChannel).then((profiles) =>
      setProfileNames(unwrapResultOr(profiles, []).map(({ name }) => name)),
    );
  }, []);

  const serialNumber = mfaSerial.trim();

  const tellOfEnd = (action: string, params: object = {}) =>
    tell({
      name: "aws-profile-add",
      action,
      userInteraction: false,
      params: { ...params, flow: "iam-role", mfa: serialNumber !== "", uiOrigin },
    });

  const [submitting, submit] = useAsyncTracking(async () => {
    setMfaFailure(undefined);
    const created = await request(createIamRoleAwsProfileChannel, {
      profileName,
      roleArn: roleArn.trim(),
      ...(sessionName.trim() && { sessionName: sessionName.trim() }),
      ...(serialNumber && { mfa: { serialNumber, tokenCode } }),
    });

    if (created.isOk) {
      showSuccess(`AWS profile added successfully! ${created.value.profileName}`, {
        id: "add-aws-profile",
      });
      tellOfEnd("success");
      void showNewProfile(created.value.profileName);
      respond();
    } else if ("failure" in created.error) {
      tellOfEnd("error", { reason: created.error.failure.kind });
      setMfaFailure(created.error.failure);
    } else {
      tellOfEnd("error", { reason: created.error.message });
      showError(`Failed to create AWS profile: ${created.error.message}`, {
        id: "add-aws-profile",
      });
      respond();
    }
  });

  const isValid =
    profileName !== "" &&
    roleArnValidator.validate(roleArn, {}) === true &&
    mfaDeviceValidator.validate(mfaSerial, {}) === true &&
    (serialNumber === "" || isCode(tokenCode));
  const submitByEnter = () => void (isValid && !submitting && submit());

  return (
    <TitledModal
      title="IAM Role via AssumeRole"
      onClose={respond}
      action={
        <PrimaryButton $enabled={isValid && !submitting} $onClick={submit}>
          {submitting ? "Adding…" : "Next"}
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Select
        autoFocus
        aria-label="Source profile"
        placeholder="Source profile *"
        options={profileNames}
        value={profileName}
        onChange={(chosen) => setProfileName(chosen?.value ?? "")}
      />
      <Input
        theme="round-black"
        required
        placeholder="Role ARN *"
        validators={roleArnValidator}
        value={roleArn}
        onChange={setRoleArn}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        placeholder="Session Name (optional)"
        value={sessionName}
        onChange={setSessionName}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        placeholder="MFA device ARN (optional)"
        validators={mfaDeviceValidator}
        value={mfaSerial}
        onChange={(text) => {
          setMfaSerial(text);

          if (text.trim() === "") {
            setTokenCode("");
            setMfaFailure(undefined);
          }
        }}
        onSubmit={submitByEnter}
      />
      {serialNumber && (
        <CodeInput
          code={tokenCode}
          failure={mfaFailure?.message}
          onChange={(code) => {
            setTokenCode(code);
            setMfaFailure(undefined);
          }}
          onSubmit={submitByEnter}
        />
      )}
    </TitledModal>
  );
};
