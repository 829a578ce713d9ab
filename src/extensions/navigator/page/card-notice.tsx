/*
 * Shows at most one notice about a newer version on the card. An update that can be installed
 * comes first, then one that is withheld, then one that needs a newer Ostrel; with none of them
 * nothing is drawn. The record has already settled which of these apply, and this code only picks
 * and words them.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { type CardProps, extensionsNavigatorActionsInjectable } from "./actions.ts";
import { blockedInstallationText } from "./update-texts.ts";

const UpdateNotice = ({
  title,
  detail,
  action,
}: {
  readonly title: string;
  readonly detail: string;
  /**
   * May be empty, in which case the texts stand alone.
   */
  readonly action: ReactNode;
}) => (
  <Div $flex={{ verticalAlign: "center", gap: "s" }}>
    <Div $flex={{ direction: "vertical", gap: "3xs" }} $flexChild="shrinkable">
      <Span $color="textHighlight">{title}</Span>
      <Span $font={{ size: "xs", forceWrap: true }}>{detail}</Span>
    </Div>
    {action}
  </Div>
);

/** A line about a newer version, with the button for it. */
export const CardNotice = observer(({ record, uiOrigin, close }: CardProps) => {
  const { update, ostrelUpdate } = useInject(extensionsNavigatorActionsInjectable);
  const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, version, availableUpdate, pinnedVersion, activity } = record;

  // Without an update action this branch is skipped even if a version is available, and the later
  // notices get their chance.
  if (availableUpdate && update) {
    const { toFit, toPermit } = availableUpdate;
    // Fitting this Ostrel outranks the organization's permission when both are set. Either one
    // makes the button say "Switch", since the version need not be a higher one.
    const getTitle = () => {
      if (toFit) {
        return "A version for this Ostrel";
      }

      return toPermit ? "A version your organization allows" : "New version available";
    };

    // From 1.2.0 to 1.3.0 the detail reads "v1.2.0 → v1.3.0". With a pin it goes on to warn that
    // updating gives up the chosen version.
    return (
      <UpdateNotice
        title={getTitle()}
        detail={`v${version} → v${availableUpdate.version}${pinnedVersion ? `. You have chosen to install explicit version ${version}: automatic updates leave it, and updating replaces your choice.` : ""}`}
        action={
          <PrimaryButton
            $enabled={!activity && !isBlocked}
            $tooltip={isBlocked ? blockedInstallationText : undefined}
            $onClick={() => {
              close();
              void update({ name, uiOrigin });
            }}
          >
            {toFit || toPermit ? "Switch" : "Update"}
          </PrimaryButton>
        }
      />
    );
  }

  const { updateWithheld, updateNeedingNewerOstrel } = record;

  // The button is drawn disabled, so the user sees that an update exists and can read why it is
  // held back.
  if (updateWithheld) {
    return (
      <UpdateNotice
        title={updateWithheld.title}
        detail={updateWithheld.reason}
        action={
          <PrimaryButton $enabled={false} $tooltip={updateWithheld.reason}>
            Update
          </PrimaryButton>
        }
      />
    );
  }

  // The notice appears even when nobody provides the update of Ostrel, just without its button.
  return (
    updateNeedingNewerOstrel && (
      <UpdateNotice
        title={`v${updateNeedingNewerOstrel.version} needs a newer Ostrel`}
        detail={updateNeedingNewerOstrel.reason}
        action={
          ostrelUpdate && (
            <PlainButton $onClick={() => void ostrelUpdate(uiOrigin)}>Update Ostrel</PlainButton>
          )
        }
      />
    )
  );
});
