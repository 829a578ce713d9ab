/*
 * Draws what a user can do with one public extension, from an action state looked up by its name.
 * The state's `kind` picks the branch: a reason why nothing can be done, an install button, or a
 * row of switch, optional update button and uninstall button. The parts keep no state of their
 * own. A click goes to the shared marketplace actions or straight to the disabling function, and
 * progress comes back through the `phase` of the state, which locks the install and update buttons
 * while it is set.
 */
import { observer } from "mobx-react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import {
  ArrowCircleUpIcon,
  DeleteOutlineIcon,
  DownloadIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import type { PublicExtensionRequest } from "../contracts.ts";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { activityTexts, pushedByOrganization } from "./installed-list.ts";
import { setPublicExtensionDisabledInjectable } from "./turning-on.ts";
import { type ActionState, publicExtensionActionStateInjectable } from "./updates.ts";

export const notInSafeMode = "Ostrel is running in safe mode. Restart it to install extensions.";

/**
 * An element that gets its first tooltip is made anew. The focus would go from it to the card, and so would the next
 * key.
 */
const noTooltipYet = "";

type UpdateState = Extract<ActionState, { readonly kind: "update" }>;
/**
 * Both kinds stand for an extension that is already installed, so `disabled`, `withheldBecause`
 * and `pushed` can be read without telling the two apart first.
 */
type InstalledState = Extract<ActionState, { readonly kind: "update" | "installed" }>;

type Compact = {
  /** Leaves out what is only an explanation. */
  readonly isCompact?: boolean;
};

/**
 * The order of the checks decides which reason is told when several hold: not fitting comes before
 * not being allowed, and both come before a pin. A pinned 1.2.0 with `toFit` set is thus explained
 * as not fitting. An ordinary update gives undefined, and the caller then puts its own text in
 * place.
 */
export const whyUpdate = ({ toFit, toPermit, pinned, fromVersion, toVersion }: UpdateState) => {
  if (toFit) {
    return `${fromVersion} does not fit this Ostrel; ${toVersion} is the newest version that does.`;
  }

  if (toPermit) {
    return `Your organization does not allow ${fromVersion}; ${toVersion} is the newest version it does.`;
  }

  return pinned
    ? `You have chosen to install explicit version ${fromVersion}: automatic updates leave it, and updating replaces your choice.`
    : undefined;
};

const InstallButton = observer(
  ({
    name,
    uiOrigin,
    description,
    state: { phase },
  }: PublicExtensionRequest & {
    readonly description?: string | undefined;
    readonly state: Extract<ActionState, { readonly kind: "install" }>;
  }) => {
    const { install } = useInject(publicExtensionActionsInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);

    // Safe mode is tested before the phase, so its explanation wins when both hold. A set phase
    // disables the button, which keeps a second click from starting the same installation again.
    return (
      <PrimaryButton
        $enabled={!isBlocked && !phase}
        $tooltip={isBlocked ? notInSafeMode : phase ? activityTexts[phase] : noTooltipYet}
        $onClick={() => void install({ name, description, uiOrigin })}
      >
        {phase ? <Spinner $size="s" /> : <DownloadIcon $size="m" />}
        {phase ? "Installing" : "Install"}
      </PrimaryButton>
    );
  },
);

export const UpdateButton = observer(
  ({
    name,
    uiOrigin,
    state,
    label,
  }: PublicExtensionRequest & { readonly state: UpdateState; readonly label: string }) => {
    const { update } = useInject(publicExtensionActionsInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
    // `toVersion` goes to the action as a fallback: the action looks for the newest version itself
    // and names this one when it finds none.
    const { phase, toVersion } = state;

    return (
      <PrimaryButton
        $enabled={!isBlocked && !phase}
        $tooltip={
          isBlocked
            ? notInSafeMode
            : phase
              ? activityTexts[phase]
              : (whyUpdate(state) ?? noTooltipYet)
        }
        $onClick={() => void update({ name, toVersion, uiOrigin })}
      >
        {phase ? <Spinner $size="s" /> : <ArrowCircleUpIcon $size="m" />}
        {phase ? "Updating" : label}
      </PrimaryButton>
    );
  },
);

const OnOffSwitch = observer(
  ({ name, uiOrigin, state }: PublicExtensionRequest & { readonly state: InstalledState }) => {
    const { enable } = useInject(publicExtensionActionsInjectable);
    const setDisabled = useInject(setPublicExtensionDisabledInjectable);
    const { disabled, withheldBecause, mayTryAgain, pushed } = state;
    // A withheld extension shows as off even if the user never disabled it: `disabled` false with
    // a `withheldBecause` gives an unchecked switch.
    const isOn = !disabled && !withheldBecause;
    // The reason for withholding goes before the organization's. Either one locks the switch
    // unless `mayTryAgain` is set; the tooltip then still tells the reason, but the switch can be
    // used.
    const reason = withheldBecause ?? (pushed ? pushedByOrganization : undefined);

    // The two directions take different paths. Turning on goes through `enable`, which asks first
    // if a local extension of the same name has to give way. Turning off replaces nothing, so it
    // calls `setDisabled` without a question.
    return (
      <Div {...forUserAlone} $tooltip={reason ?? (isOn ? "Turn it off" : "Turn it on")}>
        <Switch
          size="small"
          aria-label={`${name} is turned on`}
          checked={isOn}
          $enabled={!reason || mayTryAgain}
          onChange={(checked) =>
            void (checked ? enable({ name, uiOrigin }) : setDisabled(name, true, { uiOrigin }))
          }
        />
      </Div>
    );
  },
);

const UninstallButton = observer(
  ({
    name,
    uiOrigin,
    state: { pushed },
    isCompact,
  }: PublicExtensionRequest & Compact & { readonly state: InstalledState }) => {
    const { uninstall } = useInject(publicExtensionActionsInjectable);

    // The compact form shows the icon alone, so the tooltip has to say what it does, and the label
    // for screen readers names the extension in both forms. For a pushed extension the button is
    // locked and the organization's text replaces either tooltip.
    return (
      <PlainButton
        aria-label={`Uninstall ${name}`}
        $enabled={!pushed}
        $tooltip={pushed ? pushedByOrganization : isCompact ? "Uninstall" : undefined}
        $onClick={() => void uninstall({ name, uiOrigin })}
      >
        <DeleteOutlineIcon $size="m" />
        {!isCompact && "Uninstall"}
      </PlainButton>
    );
  },
);

/** All that can be done with an extension now, or why nothing can. */
export const PublicExtensionButtons = getInjectableComponent<
  PublicExtensionRequest & Compact & { readonly description?: string | undefined }
>({
  id: "public-extension-buttons",
  PlaceholderComponent: () => null,
  Component: observer(({ name, uiOrigin, description, isCompact = false }) => {
    // Read while the observer renders, so a change in the observables behind the state redraws the
    // buttons.
    const state = useInject(publicExtensionActionStateInjectable)(name);
    const request = { name, uiOrigin };

    switch (state.kind) {
      case "not-permitted":
        return isCompact ? (
          <Div $tooltip={state.reason} $font={{ size: "xs" }}>
            Not available
          </Div>
        ) : (
          <Notice>{state.reason}</Notice>
        );
      case "install":
        return <InstallButton {...request} description={description} state={state} />;
      // The types leave "update" and "installed" for this branch. A new kind of state needs its
      // own case above, or it would no longer fit the props of the switch and the uninstall
      // button. In the full form the label follows the cause: with `toFit` set and version 2.1.0
      // it reads "Switch to 2.1.0", without a cause "Update to 2.1.0".
      default:
        return (
          <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
            <OnOffSwitch {...request} state={state} />
            {state.kind === "update" && (
              <UpdateButton
                {...request}
                state={state}
                label={
                  isCompact
                    ? "Update"
                    : `${state.toFit || state.toPermit ? "Switch" : "Update"} to ${state.toVersion}`
                }
              />
            )}
            <UninstallButton {...request} state={state} isCompact={isCompact} />
          </Div>
        );
    }
  }),
});
