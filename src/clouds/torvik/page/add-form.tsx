import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { isUrlValidator } from "#ui/components/inputs/validators.ts";
import { Div, Form } from "#ui/elements/elements.ts";
import {
  type AcceptedFingerprint,
  authenticateTorvikClusterChannel,
  type TorvikApproval,
} from "../contracts.ts";
import { TorvikCertificateApproval } from "./certificate-approval.tsx";

const maxLength = 128;

export const TorvikAddClusterForm = ({
  onCancel,
  onAdded,
}: {
  readonly onCancel: () => void;
  readonly onAdded: () => void;
}) => {
  const request = useInject(requestFromChannelInjectionToken);
  const [clusterUrl, setClusterUrl] = useState("");
  const [username, setUsername] = useState("");
  const [password, setPassword] = useState("");
  const [error, setError] = useState<string>();
  const [toApprove, setToApprove] = useState<TorvikApproval["certificateInfo"]>();
  // The engine and its cluster may each show one of their own.
  const [accepted, setAccepted] = useState<readonly AcceptedFingerprint[]>([]);

  const [isLoading, submit] = useAsyncTracking(
    async (acceptedFingerprints: readonly AcceptedFingerprint[] = accepted) => {
      setError(undefined);
      const answer = await request(authenticateTorvikClusterChannel, {
        clusterUrl: clusterUrl.trim(),
        username,
        password,
        acceptedFingerprints,
      });

      if (answer.success) {
        onAdded();

        return;
      }

      setToApprove(answer.requiresCertificateApproval ? answer.certificateInfo : undefined);
      setError(answer.requiresCertificateApproval ? undefined : answer.error);
    },
  );

  const approve = ({ port, fingerprint }: AcceptedFingerprint) => {
    const next = [...accepted, { port, fingerprint }];
    setAccepted(next);

    return submit(next);
  };

  if (toApprove) {
    return (
      <TorvikCertificateApproval
        certificateInfo={toApprove}
        clusterUrl={`${new URL(clusterUrl.trim()).hostname}:${toApprove.port}`}
        isLoading={isLoading}
        onCancel={() => setToApprove(undefined)}
        onProceed={() => approve(toApprove)}
      />
    );
  }

  const isComplete = Boolean(
    clusterUrl.trim() && isUrlValidator.validate(clusterUrl.trim()) && username && password,
  );

  return (
    <Form
      $flex={{ direction: "vertical", gap: "m" }}
      onSubmit={(event) => {
        event.preventDefault();

        if (isComplete && !isLoading) {
          void submit();
        }
      }}
    >
      <Input
        theme="round-black"
        required
        autoFocus
        placeholder="Torvik Cluster URL *"
        validators={isUrlValidator}
        value={clusterUrl}
        onChange={setClusterUrl}
      />
      <Input
        theme="round-black"
        required
        placeholder="Username *"
        maxLength={maxLength}
        value={username}
        onChange={setUsername}
      />
      <Input
        theme="round-black"
        type="password"
        required
        placeholder="Password *"
        maxLength={maxLength}
        value={password}
        onChange={setPassword}
      />
      {error && (
        <Div role="alert" $color="critical" $font={{ size: "xs", lineHeight: "normal" }}>
          {error}
        </Div>
      )}
      <Div $flex={{ horizontalAlign: "space-between" }}>
        <PlainButton $onClick={onCancel}>Cancel</PlainButton>
        <PrimaryButton type="submit" $enabled={isComplete && !isLoading}>
          Add Torvik Cluster
        </PrimaryButton>
      </Div>
    </Form>
  );
};
