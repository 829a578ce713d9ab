/*
 * Fills the menu of a public extension with rows for details, actions, sharing and cloning. The
 * menu hands each row the same request, and the rows look up by its name what else they need.
 * Which actions appear follows from the extension's action state, read within an observer, so an
 * open menu changes along with it. The work itself is left to the injected actions.
 */
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  type PublicExtensionRequest,
  publicExtensionMenuKind,
  sharePublicExtensionInjectionToken,
  sharePublicExtensionTooltip,
} from "../contracts.ts";
import { notInSafeMode, whyUpdate } from "./action-buttons.tsx";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { cloningServicesInjectable } from "./clone-button.tsx";
import { activityTexts, pushedByOrganization } from "./installed-list.ts";
import { openDetailsOfPublicExtensionInjectable } from "./opening-details.ts";
import { publicExtensionsInjectable } from "./search.ts";
import { setPublicExtensionDisabledInjectable } from "./turning-on.ts";
import { publicExtensionActionStateInjectable } from "./updates.ts";

type ItemProps = { readonly data: PublicExtensionRequest };

/**
 * Registers a component as a row of this menu. The prefix sets its id apart from other menus'
 * rows: "clone" becomes "public-extension-menu-clone".
 */
const getItem = (id: string, orderNumber: number, Component: ComponentType<ItemProps>) =>
  getDropDownMenuItemInjectableBunch({
    id: `public-extension-menu-${id}`,
    kind: publicExtensionMenuKind,
    orderNumber,
    Component,
  });

export const detailsMenuItemBunch = getItem("details", 10, ({ data }) => {
  const openDetails = useInject(openDetailsOfPublicExtensionInjectable);

  return (
    <DropDownMenuAction $onClick={() => void openDetails(data)}>Show details</DropDownMenuAction>
  );
});

/** The actions that are possible now, as on the card. */
export const PublicExtensionActionRows = getInjectableComponent<ItemProps>({
  id: "action-rows-of-public-extension-menu",
  PlaceholderComponent: () => null,
  Component: observer(({ data }) => {
    // These hooks stay above the early returns below, as React needs the same hooks in the same
    // order on each render.
    const state = useInject(publicExtensionActionStateInjectable)(data.name);
    const actions = useInject(publicExtensionActionsInjectable);
    const setDisabled = useInject(setPublicExtensionDisabledInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);

    // The row stays visible but disabled, so that its tooltip can give the reason.
    if (state.kind === "not-permitted") {
      return (
        <DropDownMenuAction $enabled={false} $tooltip={state.reason}>
          Install
        </DropDownMenuAction>
      );
    }

    if (state.kind === "install") {
      // Set while work on the extension is under way. The row is then disabled and its tooltip
      // names the activity, unless safe mode is the reason, which goes first.
      const { phase } = state;

      return (
        <DropDownMenuAction
          $enabled={!isBlocked && !phase}
          $tooltip={isBlocked ? notInSafeMode : phase && activityTexts[phase]}
          $onClick={() => void actions.install(data)}
        >
          Install
        </DropDownMenuAction>
      );
    }

    // With the two kinds above dealt with, the extension is installed, with or without an update.
    const { disabled, pushed, withheldBecause, mayTryAgain } = state;
    // One that may be tried again counts as off even if the user has not disabled it. A click then
    // enables it, where it would otherwise turn it off.
    const isOff = disabled || mayTryAgain;
    // A withheld extension shows that reason even if it is pushed as well. Either reason locks the
    // switch, except when another try is possible: a pushed extension that runs can't be turned
    // off, but one with `mayTryAgain` still offers "Try again". Uninstalling depends on `pushed`
    // alone, so a withheld extension can be removed if it is not pushed.
    const whyFixed = withheldBecause ?? (pushed ? pushedByOrganization : undefined);

    return (
      <>
        {state.kind === "update" && (
          <DropDownMenuAction
            $enabled={!isBlocked && !state.phase}
            $tooltip={isBlocked ? notInSafeMode : whyUpdate(state)}
            $onClick={() => void actions.update({ ...data, toVersion: state.toVersion })}
          >
            Update to {state.toVersion}
          </DropDownMenuAction>
        )}
        <DropDownMenuAction
          {...forUserAlone}
          $enabled={!whyFixed || mayTryAgain}
          $tooltip={whyFixed}
          $onClick={() => void (isOff ? actions.enable(data) : setDisabled(data.name, true, data))}
        >
          {mayTryAgain ? "Try again" : disabled ? "Turn on" : "Turn off"}
        </DropDownMenuAction>
        <DropDownMenuAction
          $enabled={!pushed}
          $tooltip={pushed ? pushedByOrganization : undefined}
          $onClick={() => void actions.uninstall(data)}
        >
          Uninstall
        </DropDownMenuAction>
      </>
    );
  }),
});

export const actionsMenuItemBunch = getItem("actions", 20, PublicExtensionActionRows);

export const shareMenuItemBunch = getItem("share", 30, ({ data }) => {
  const share = useInject(sharePublicExtensionInjectionToken);

  return (
    <DropDownMenuAction $tooltip={sharePublicExtensionTooltip} $onClick={() => void share(data)}>
      Share
    </DropDownMenuAction>
  );
});

export const cloneMenuItemBunch = getItem(
  "clone",
  40,
  observer(({ data }: ItemProps) => {
    // The first service is used. If none is registered, `cloning` is undefined and the row is left
    // out.
    const [cloning] = useInject(cloningServicesInjectable);
    const { clone } = useInject(publicExtensionActionsInjectable);
    // The request does not have to carry a repository, so it is looked up among the known
    // listings. An extension that is not among them, or has no repository link, gets no row.
    const listing = useInject(publicExtensionsInjectable)
      .get()
      .find(({ name }) => name === data.name);
    const repositoryUrl = listing?.links.repository;

    // While the availability is still unknown, the comparison with true is false, so the row is
    // shown but disabled.
    return (
      cloning &&
      repositoryUrl && (
        <DropDownMenuAction
          $enabled={cloning.availabilityFor(data.name).get()?.available === true}
          $onClick={() => void clone({ ...data, repositoryUrl })}
        >
          Clone
        </DropDownMenuAction>
      )
    );
  }),
);
