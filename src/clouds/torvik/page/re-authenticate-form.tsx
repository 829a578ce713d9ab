import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Div, Form } from "#ui/elements/elements.ts";
import { reAuthenticateTorvikClusterChannel } from "../contracts.ts";

const maxLength = 128;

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
  const [username, setUsername] = useState(knownUsername);
  const [password, setPassword] = useState("");
  const [error, setError] = useState<string>();

  const [isLoading, submit] = useAsyncTracking(async () => {
    setError(undefined);
    const answer = await request(reAuthenticateTorvikClusterChannel, {
      clusterId,
      username,
      password,
    });

    if (answer.success) {
      onUpdated();
    } else {
      setError(answer.error);
    }
  });

  const isComplete = Boolean(username && password);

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
      <Input theme="round-black" disabled placeholder="Torvik Cluster URL" value={clusterUrl} />
      <Input
        theme="round-black"
        required
        autoFocus={!knownUsername}
        placeholder="Username *"
        maxLength={maxLength}
        value={username}
        onChange={setUsername}
      />
      <Input
        theme="round-black"
        type="password"
        required
        autoFocus={Boolean(knownUsername)}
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
          Update
        </PrimaryButton>
      </Div>
    </Form>
  );
};
