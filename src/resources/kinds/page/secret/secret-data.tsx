import { isEmptyObject, omit } from "es-toolkit";
import { observer } from "mobx-react";
import { useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { type Secret, secretApiInjectionToken } from "#kube/kinds/secret/secret.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getUnsavedTexts } from "#resources/details/page/unsaved-texts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { VisibilityIcon, VisibilityOffIcon } from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Div, Span } from "#ui/elements/elements.ts";

const decode = withTryForResult(base64.decode);
const isBase64 = (text: string) => withTryForResult(atob)(text).isOk;

type Texts = Readonly<Record<string, string>>;

const SecretEntries = ({ object, clusterId }: DetailsProps<Secret>) => {
  const secretApi = useInject(secretApiInjectionToken, clusterId);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const [revealed, setRevealed] = useState<ReadonlySet<string>>(new Set());
  // In Base64, as the cluster has them.
  const [unsaved] = useState(() => getUnsavedTexts(clusterId, object));
  const [updated, setUpdated] = useState<Texts>(() =>
    Object.fromEntries(
      Object.entries(unsaved.read()).filter(
        ([key, text]) => ![undefined, text].includes(object.data?.[key]),
      ),
    ),
  );
  const canSave = !isEmptyObject(updated) && Object.values(updated).every(isBase64);
  const { name, namespace } = object.metadata;

  useEffect(() => unsaved.keep(updated), [unsaved, updated]);

  const save = async () => {
    const saved = await secretApi.patchV2({
      desc: { name, namespace },
      // Others may have changed or removed the rest meanwhile.
      data: { data: updated },
      strategy: "merge",
    });

    if (saved.isOk) {
      setUpdated({});
      showSuccess("Secret successfully updated.");
    } else {
      showError(`Failed to update secret: ${formatUnknownError(saved.error)}`);
    }
  };

  return (
    <Div $flex={{ direction: "vertical", gap: "s" }} $padding="s">
      {Object.entries(object.data ?? {}).map(([key, stored]) => {
        const current = updated[key] ?? stored;
        const decoded = decode(current);
        const isRevealed = decoded.isOk && revealed.has(key);
        const Toggle = isRevealed ? VisibilityIcon : VisibilityOffIcon;
        const label = isRevealed ? "Hide" : "Show";

        return (
          <Div key={key} $flex={{ direction: "vertical", gap: "xxs" }}>
            <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
              <Span $font={{ bold: "600", forceWrap: true }}>{key}</Span>
              {!isRevealed && <Span $color="textMuted">Base64</Span>}
              {decoded.isOk && (
                <Toggle
                  $size="m"
                  $tooltip={label}
                  aria-label={`${label} ${key}`}
                  $onClick={() => setRevealed(revealed.symmetricDifference(new Set([key])))}
                />
              )}
            </Div>
            <Input
              multiLine
              maxRows={6}
              readOnly={object.immutable}
              theme="round-black"
              aria-label={key}
              value={isRevealed ? decoded.value : current}
              onChange={(typed) =>
                setUpdated({ ...updated, [key]: isRevealed ? base64.encode(typed) : typed })
              }
            />
            {!isBase64(current) && (
              <Div $flex={{ verticalAlign: "center", gap: "s" }}>
                <Span $color="critical">
                  This is not Base64. Discard it, and show the value to type it as text.
                </Span>
                <PlainButton $onClick={() => setUpdated(omit(updated, [key]))}>Discard</PlainButton>
              </Div>
            )}
          </Div>
        );
      })}
      {!object.immutable && (
        <Div>
          <PrimaryButton $enabled={canSave} $onClick={save}>
            Save
          </PrimaryButton>
        </Div>
      )}
    </Div>
  );
};

/** The values of a secret, each hidden until the user wants to see it. */
export const SecretData = observer((props: DetailsProps<Secret>) => (
  // When others change the secret, nothing stays revealed, and nothing is left to be saved.
  <SecretEntries key={JSON.stringify(props.object.data)} {...props} />
));
