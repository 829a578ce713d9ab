/*
 * Takes a username and password for a cluster that has already been added, and sends them with the
 * cluster's id. A success goes to the parent through onUpdated, while a failure stays here and is
 * shown in the form. The URL is only displayed, in a disabled input, and is not part of the
 * request.
 */
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { Input } from "#ui/components/inputs/input.tsx";
import { reAuthenticateTorvikClusterChannel } from "../contracts.ts";
import { CredentialsForm } from "./credentials-form.tsx";

export const TorvikReAuthenticateForm = ({
  clusterId,
  clusterUrl,
  knownUsername,
  onCancel,
  onUpdated,
}: {
  readonly clusterId: string;
  readonly clusterUrl: string;
  readonly knownUsername: string;
  readonly onCancel: () => void;
  readonly onUpdated: () => void;
}) => {
  const request = useInject(requestFromChannelInjectionToken);
  // The known username is only the initial value. A later change of the prop does not replace what
  // the user has typed.
  const [credentials, setCredentials] = useState({ username: knownUsername, password: "" });
  const [error, setError] = useState<string>();

  const [isLoading, submit] = useAsyncTracking(async () => {
    setError(undefined);
    const answer = await request(reAuthenticateTorvikClusterChannel, {
      clusterId,
      ...credentials,
    });

    if (answer.success) {
      onUpdated();
    } else {
      // The credentials stay in state, so the user can correct them and submit again.
      setError(answer.error);
    }
  });

  return (
    <CredentialsForm
      credentials={credentials}
      onChange={setCredentials}
      focused={knownUsername ? "password" : "username"}
      error={error}
      submitLabel="Update"
      isReady={!isLoading}
      onSubmit={() => submit()}
      onCancel={onCancel}
    >
      <Input theme="round-black" disabled placeholder="Torvik Cluster URL" value={clusterUrl} />
    </CredentialsForm>
  );
};
