/*
 * Shows a placeholder for one value of a secret until the user clicks the icon, then fetches the
 * secret and shows the decoded text, a warning or an error. What is shown lives in one state,
 * where undefined means hidden. Hiding clears it, so the next click fetches the secret again.
 */
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { type Secret, secretApiInjectionToken } from "#kube/kinds/secret/secret.ts";
import { Icon } from "#ui/components/icons/icon.tsx";

/**
 * Turns a throw on malformed input into a result that `load` can test.
 */
const decode = withTryForResult(base64.decode);

const staleText = "The secret has changed since the pod was created, which may have another value.";

/** The container has got what the secret held when it was started. */
const mayHaveChangedSince = ({ metadata }: Secret, podCreationTimestamp: string | undefined) => {
  // The creation time matters for a secret that was deleted and made anew, and `managedFields`
  // holds the times at which its managers last wrote to it. Those cover changes to labels as well,
  // hence no more than "may have changed".
  const changes = [
    metadata.creationTimestamp,
    ...((metadata.managedFields ?? []) as readonly { readonly time?: string }[]).map(
      ({ time }) => time,
    ),
  ];

  // One later time is enough: a pod from 10:00 and a write at 10:05 give true. An equal time does
  // not count, nor does a missing one on either side.
  return changes.some(
    (time) => time && podCreationTimestamp && Date.parse(time) > Date.parse(podCreationTimestamp),
  );
};

type Shown = { readonly text: string; readonly isStale?: boolean };

/** A value of a secret, which is fetched and shown only when the user asks for it. */
export const SecretValue = ({
  reference,
  namespace,
  clusterId,
  podCreationTimestamp,
}: {
  readonly reference: { readonly name: string; readonly key: string };
  readonly namespace: string | undefined;
  readonly clusterId: string;
  readonly podCreationTimestamp: string | undefined;
}) => {
  const secretApi = useInject(secretApiInjectionToken, clusterId);
  const [isLoading, setIsLoading] = useState(false);
  const [shown, setShown] = useState<Shown>();

  const load = async (): Promise<Shown | undefined> => {
    const got = await secretApi.getV2({ desc: { name: reference.name, namespace } });

    // A failed request becomes text in the place of the value, so the user can hide it and try
    // again.
    if (!got.isOk) {
      return { text: `Error: ${formatUnknownError(got.error)}` };
    }

    // Checked before the key is looked up: a secret that may have changed yields the warning and
    // not its current value, which the container may never have got.
    if (got.value && mayHaveChangedSince(got.value, podCreationTimestamp)) {
      return { text: staleText, isStale: true };
    }

    // A key that is missing gives undefined, which leaves the placeholder in place. Data that
    // cannot be decoded is shown as it is stored.
    const stored = got.value?.data?.[reference.key];
    const decoded = decode(stored ?? "");

    return stored === undefined ? undefined : { text: decoded.isOk ? decoded.value : stored };
  };

  const show = async () => {
    // Disables the icon until the request is over, so that a second click does not start another
    // one.
    setIsLoading(true);
    setShown(await load());
    setIsLoading(false);
  };

  return (
    <>
      {shown?.isStale && <Icon smallest material="warning" $tooltip={staleText} />}
      {shown ? shown.text : `secret(${reference.name})`}
      {"\u00a0"}
      <Icon
        smallest
        material={shown ? "visibility_off" : "visibility"}
        $tooltip={shown ? "Hide" : "Show"}
        $disabled={isLoading}
        onClick={shown ? () => setShown(undefined) : show}
      />
    </>
  );
};
