import { useState } from "react";
import { createIamUserAwsProfileChannel } from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { addAwsProfileModalKind } from "./add-modal-kind.ts";
import { showNewAwsProfileInjectable } from "./after-adding.ts";

export const IamUserStep = () => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showNewProfile = useInject(showNewAwsProfileInjectable);
  const [accessKeyId, setAccessKeyId] = useState("");
  const [secretAccessKey, setSecretAccessKey] = useState("");
  const [sessionToken, setSessionToken] = useState("");

  const [isSubmitting, submit] = useAsyncTracking(async () => {
    const created = await request(createIamUserAwsProfileChannel, {
      accessKeyId: accessKeyId.trim(),
      secretAccessKey: secretAccessKey.trim(),
      sessionToken: sessionToken.trim(),
    });

    if (created.isOk) {
      showSuccess(`AWS profile added successfully! ${created.value.profileName}`, {
        id: "add-aws-profile",
      });
      void showNewProfile(created.value.profileName);
      respond();
    } else {
      showError(`Failed to add AWS profile: ${created.error.message}`, { id: "add-aws-profile" });
    }
  });

  const isComplete = accessKeyId.trim() !== "" && secretAccessKey.trim() !== "";
  const submitByEnter = () => void (isComplete && !isSubmitting && submit());

  return (
    <TitledModal
      title="IAM User with Access Keys"
      onClose={respond}
      action={
        <PrimaryButton $enabled={isComplete && !isSubmitting} $onClick={submit}>
          Next
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Input
        theme="round-black"
        required
        autoFocus
        placeholder="AWS Access Key ID *"
        value={accessKeyId}
        onChange={setAccessKeyId}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        type="password"
        required
        placeholder="AWS Secret Access Key *"
        value={secretAccessKey}
        onChange={setSecretAccessKey}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        type="password"
        placeholder="AWS Session Token (optional)"
        value={sessionToken}
        onChange={setSessionToken}
        onSubmit={submitByEnter}
      />
    </TitledModal>
  );
};
