/*
 * Shows the entries of a secret as text fields that can be revealed, edited and saved. Edits are
 * held in Base64 whichever way they are typed, so revealing a value changes only how it is
 * displayed and how typing is read. Text typed into a revealed field is encoded first, while text
 * typed into a hidden one is taken as it stands. Saving is possible once there are edits and all
 * of them are valid Base64.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { type Secret, secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { useTextEdits } from "#resources/details/page/use-text-edits.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { VisibilityIcon, VisibilityOffIcon } from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { Div, Span } from "#ui/elements/elements.ts";

/**
 * Gives a result instead of throwing, since the text may be half typed and is decoded during
 * rendering.
 */
const decode = withTryForResult(base64.decode);
/**
 * `atob` throws on text that is not Base64, which becomes false here. It accepts an empty text, so
 * a value may be emptied.
 */
const isBase64 = (text: string) => withTryForResult(atob)(text).isOk;

/** The values of a secret, each hidden until the user wants to see it. */
export const SecretData = observer((props: DetailsProps<Secret>) => {
  const { object, clusterId } = props;
  const store = useInject(secretStoreInjectionToken, { clusterId });
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  // Values by their names. One that others have changed is hidden again, unless the user is typing there.
  const [revealed, setRevealed] = useState<ReadonlyMap<string, string>>(new Map());
  // In Base64, as the cluster has them.
  const { edits, save } = useTextEdits(store, props);
  // These are the entries the user has changed; the others are shown straight from the secret.
  const { edited } = edits;
  // A secret may come without data, which counts as no entries.
  const { data = {} } = object;
  // The check on size is needed because `every` is true for an empty list. One invalid entry
  // blocks saving all of them.
  const canSave = edited.size > 0 && [...edited.values()].every(({ text }) => isBase64(text));
  // Others may have removed what the user works on.
  const names = new Set([...Object.keys(data), ...edited.keys()]);

  const saveAndTell = async () => {
    // What became of the last try takes the place of what became of the one before.
    const id = `save ${clusterId} ${object.selfLink}`;

    // Waiting inside the `try` is what lets a rejected save reach the error message, and keeps the
    // success message back until the save is done.
    try {
      await save();
      showSuccess("Secret successfully updated.", { id });
    } catch (error) {
      showError(`Failed to update secret: ${formatUnknownError(error)}`, { id, clusterId });
    }
  };

  return (
    <Div $flex={{ direction: "vertical", gap: "s" }} $padding="s">
      <InParts items={[...names]}>
        {(key) => {
          // An entry that exists only as an edit has nothing stored and counts as empty.
          const stored = data[key] ?? "";
          const edit = edited.get(key);
          // `??` rather than `||`, so that an edit that empties the field is not replaced by the
          // stored value.
          const current = edit?.text ?? stored;
          const decoded = decode(current);
          // Compares the value seen at the time of revealing with the present one. If "YQ==" was
          // revealed and the cluster now has "Yg==", this is false. It is also false for an empty
          // value not yet revealed, as undefined is not an empty text.
          const isStoredRevealed = revealed.get(key) === stored;
          // During an edit, having been revealed is enough, so a change in the cluster does not
          // switch the field to Base64 under the user's hands. Text that can't be decoded is shown
          // raw in either case. While this is true, typing "hi" stores "aGk=".
          const isRevealed = decoded.isOk && (edit ? revealed.has(key) : isStoredRevealed);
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
                    $onClick={() => {
                      // Drops the entry for this key alone; the map in the state is never changed
                      // in place, because React needs a new one to notice the change.
                      const others = [...revealed].filter(([name]) => name !== key);
                      // Remembers the stored value, not the edited one, because that is what later
                      // renders compare with.
                      setRevealed(new Map(isRevealed ? others : [...others, [key, stored]]));
                    }}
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
                onChange={(typed) => edits.type(key, isRevealed ? base64.encode(typed) : typed)}
              />
              {edit?.isOvertaken && (
                <Span $color="warning" $font={{ forceWrap: true }}>
                  In the cluster now:{" "}
                  {isStoredRevealed ? unwrapResultOr(decode(stored), stored) : stored}
                </Span>
              )}
              {!isBase64(current) && (
                <Div $flex={{ verticalAlign: "center", gap: "s" }}>
                  <Span $color="critical">
                    This is not Base64. Discard it, and show the value to type it as text.
                  </Span>
                  <PlainButton $onClick={() => edits.discard(key)}>Discard</PlainButton>
                </Div>
              )}
            </Div>
          );
        }}
      </InParts>
      {!object.immutable && (
        <Div>
          <PrimaryButton $enabled={canSave} $onClick={saveAndTell}>
            Save
          </PrimaryButton>
        </Div>
      )}
    </Div>
  );
});
