/*
 * Asks for an engine's URL and credentials, sends them to the main process and shows what comes
 * back. An answer can end the form, show an error, or ask for approval of a certificate, in which
 * case the approval screen takes the form's place. Approving sends the same request again with a
 * longer list of accepted fingerprints, until it succeeds or fails for another reason.
 */
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { Input } from "#ui/components/inputs/input.tsx";
import { isUrlValidator } from "#ui/components/inputs/validators.ts";
import {
  type AcceptedFingerprint,
  authenticateTorvikClusterChannel,
  type TorvikApproval,
} from "../contracts.ts";
import { TorvikCertificateApproval } from "./certificate-approval.tsx";
import { CredentialsForm } from "./credentials-form.tsx";

export const TorvikAddClusterForm = ({
  onCancel,
  onAdded,
}: {
  readonly onCancel: () => void;
  readonly onAdded: () => void;
}) => {
  const request = useInject(requestFromChannelInjectionToken);
  const [clusterUrl, setClusterUrl] = useState("");
  const [credentials, setCredentials] = useState({ username: "", password: "" });
  const [error, setError] = useState<string>();
  // While this is set, the approval screen is shown. URL and credentials live in this component,
  // so they are still there when the user goes back.
  const [toApprove, setToApprove] = useState<TorvikApproval["certificateInfo"]>();
  // The engine and its cluster may each show one of their own.
  const [accepted, setAccepted] = useState<readonly AcceptedFingerprint[]>([]);

  const [isLoading, submit] = useAsyncTracking(
    async (acceptedFingerprints: readonly AcceptedFingerprint[] = accepted) => {
      setError(undefined);
      const answer = await request(authenticateTorvikClusterChannel, {
        clusterUrl: clusterUrl.trim(),
        ...credentials,
        acceptedFingerprints,
      });

      if (answer.success) {
        onAdded();

        return;
      }

      // One answer leads to either the approval or the error, and the other is cleared. A
      // certificate approved a moment ago thus leaves the screen when the next answer is a plain
      // error.
      setToApprove(answer.requiresCertificateApproval ? answer.certificateInfo : undefined);
      setError(answer.requiresCertificateApproval ? undefined : answer.error);
    },
  );

  const approve = ({ port, fingerprint }: AcceptedFingerprint) => {
    // The list grows instead of being replaced. If the engine and then port 6443 need approval,
    // the second round sends both fingerprints; with the last one alone, the engine's would be
    // asked for again.
    const next = [...accepted, { port, fingerprint }];
    setAccepted(next);

    // The new list is passed along because the state set above is visible only in the next render,
    // and submit would otherwise default to the old one.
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

  return (
    <CredentialsForm
      credentials={credentials}
      onChange={setCredentials}
      error={error}
      submitLabel="Add Torvik Cluster"
      isReady={
        !isLoading && Boolean(clusterUrl.trim()) && isUrlValidator.validate(clusterUrl.trim())
      }
      onSubmit={() => submit()}
      onCancel={onCancel}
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
    </CredentialsForm>
  );
};
