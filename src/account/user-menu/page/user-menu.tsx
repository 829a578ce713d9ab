/*
 * Shows the avatar of a signed-in user as a button that opens a menu, from which they can visit
 * the portal or sign out. The browser itself opens and closes the menu, tied to its buttons by an
 * id, so no state is kept for it here. Signing out goes through a dialog, and only its
 * confirmation clears the token store. Both choices are told to telemetry under a common prefix.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import {
  authTokenStoreStateInjectionToken,
  isVovuraVarevAvailableInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import {
  ostrelIdIsAuthenticatedInjectionToken,
  ostrelIdPreferredUsernameInjectionToken,
} from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { subWindowHeaderBarItemInjectionToken } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { rightItemInjectionToken } from "#workspace/top-bar/contracts.ts";
import { UserAvatar } from "../contracts.ts";
import { currentUserInfoStateInjectable } from "./current-user.ts";
import { warnOfLostTextsInjectable } from "./lost-texts.ts";

/**
 * The toggle and the menu items find the popover by this id, so a document can hold only one such
 * menu.
 */
const menuId = "ostrel-id-menu";

/**
 * The argument ends the event's name: "sign-out" is told as "ostrel-id-menu-sign-out".
 */
export const tellOfUserMenuInjectable = make(
  "tell-of-user-menu",
  (di) => (what: string) =>
    di.inject(tellTelemetryInjectionToken)({
      action: "telemetry",
      name: `ostrel-id-menu-${what}`,
      userInteraction: true,
    }),
);

export const openOstrelIdPortalInBrowserInjectable = make(
  "open-ostrel-id-portal-in-browser",
  (di) => async (): Promise<void> => {
    const { frontendURL } = di.inject(ostrelPlatformConfigInjectionToken);
    await di.inject(openLinkInBrowserInjectionToken)(frontendURL);
    // Told only once the link has been opened; if that rejects, nothing is told.
    di.inject(tellOfUserMenuInjectable)("open-ostrel-id");
  },
);

export const signOutInjectable = make("sign-out", (di) => async () => {
  const tell = di.inject(tellOfUserMenuInjectable);
  // Told before the question, so it counts those who then change their mind too. The confirmed
  // ones are told separately.
  tell("sign-out");

  const warning = await di.inject(warnOfLostTextsInjectable)();

  // The warning is spread first because the message below must replace its own, while its button
  // props stay and put the focus on Cancel. Without a warning the spread adds nothing, and the
  // filter drops the missing sentence, so no stray space is left at the end.
  di.inject(openConfirmDialogInjectable)({
    ...warning,
    message: [
      "Sign out on this computer? Your clusters stay, but those that others share with you go.",
      warning?.message,
    ]
      .filter(Boolean)
      .join(" "),
    labelOk: "Sign out",
    // The store is looked up when the user confirms, not when the dialog opens, so it is the
    // current one that is cleared. If there is none, the confirmation is still told. If clearing
    // fails, it isn't.
    ok: async () => {
      await di.inject(authTokenStoreStateInjectionToken).get()?.clear();
      tell("sign-out-confirmed");
    },
  });
});

/**
 * The popover attributes close the menu without any code, and the click handler does the work
 * beside that.
 */
const MenuItem = ({
  onClick,
  children,
}: {
  /**
   * The handlers given here are asynchronous, and nobody waits for their promises.
   */
  readonly onClick: () => unknown;
  readonly children: ReactNode;
}) => (
  <button
    type="button"
    role="menuitem"
    popoverTarget={menuId}
    popoverTargetAction="hide"
    onClick={onClick}
  >
    {children}
  </button>
);

export const OstrelIdUserMenu = observer(() => {
  // Empty while no name is known, for which no image is requested.
  const username = useInject(ostrelIdPreferredUsernameInjectionToken).get() ?? "";
  // Comes from a separate request that may be slow or fail. The line for the full name is empty
  // until then.
  const user = useInject(currentUserInfoStateInjectable).get();
  const isAvailable = useInject(isVovuraVarevAvailableInjectionToken).get();
  const openPortal = useInject(openOstrelIdPortalInBrowserInjectable);
  const signOut = useInject(signOutInjectable);

  // An "auto" popover also closes on Escape or a click elsewhere. The row for availability is
  // there even without its icon, and its fixed height keeps the rest from moving when the icon
  // comes or goes.
  return (
    <div id={menuId} className="OstrelIdMenu" popover="auto">
      <div className="availability">
        {!isAvailable && <Icon small material="cloud_off" $tooltip="Ostrel ID can't be reached" />}
      </div>
      <div className="user">
        <UserAvatar username={username} />
        <div>
          <b>@{username}</b>
          <div>{user?.fullname}</div>
        </div>
      </div>
      <div role="menu">
        <MenuItem onClick={openPortal}>Open Ostrel ID »</MenuItem>
        <MenuItem onClick={signOut}>Sign out</MenuItem>
      </div>
    </div>
  );
});

export const OstrelIdMenuParent = observer(() => {
  const user = useInject(currentUserInfoStateInjectable).get();
  const username = useInject(ostrelIdPreferredUsernameInjectionToken).get() ?? "";

  // The toggle and its menu come and go together, so there is no menu without a button to open it.
  // The platform's username is preferred for the picture, and the other one serves until it has
  // arrived.
  return (
    useInject(ostrelIdIsAuthenticatedInjectionToken).get() && (
      <>
        <button
          type="button"
          id="ostrel-id-menu-toggle"
          className="OstrelIdMenuToggle"
          popoverTarget={menuId}
          aria-label="Ostrel ID"
        >
          <UserAvatar username={user?.username ?? username} $size="xl" />
        </button>
        <OstrelIdUserMenu />
      </>
    )
  );
});

export const ostrelIdMenuTopBarItemInjectable = getInjectable({
  id: "ostrel-id-menu-top-bar-item",
  injectionToken: rightItemInjectionToken,
  instantiate: () => ({ orderNumber: 110, Component: OstrelIdMenuParent }),
});

export const ostrelIdMenuSubWindowHeaderBarItemInjectable = getInjectable({
  id: "ostrel-id-menu-sub-window-header-bar-item",
  injectionToken: subWindowHeaderBarItemInjectionToken,
  // The assertion keeps the side as the literal "right", which would otherwise widen to string.
  instantiate: () => ({ side: "right" as const, orderNumber: 110, Component: OstrelIdMenuParent }),
});

/**
 * The anchor's name is how the menu finds the avatar. It must match the position-anchor in the
 * menu's stylesheet.
 */
export const toggleStylesheet = asStylesheet({
  id: "account/user-menu/toggle",
  css: `
.OstrelIdMenuToggle {
  padding: 0;
  border: 0;
  border-radius: 50%;
  background: none;
  cursor: pointer;
  anchor-name: --ostrel-id-user-avatar;

  /* The button takes the click, and has the name. */
  > * { pointer-events: none; }
}
`,
});

/**
 * The menu starts at the avatar's top left corner and is then moved left by its own width less
 * 10px, and down by 26px. At the minimum width of 225px that is 215px to the left, so its right
 * edge ends 10px inside the avatar whatever its width. The margin has to be zero because browsers
 * centre a popover with automatic margins.
 */
export const menuStylesheet = asStylesheet({
  id: "account/user-menu/menu",
  css: `
.OstrelIdMenu {
  position: fixed;
  inset: anchor(top) auto auto anchor(left);
  translate: calc(-100% + 10px) 26px;
  position-anchor: --ostrel-id-user-avatar;
  min-width: 225px;
  max-width: 300px;
  margin: 0;
  padding: 8px 0;
  border: 1px solid var(--borderColor);
  border-radius: var(--border-radius);
  background: var(--settingsBackground);
  box-shadow: 0 4px 16px var(--boxShadow);
  color: var(--textColorPrimary);
  user-select: none;

  .availability { display: flex; justify-content: flex-end; height: 18px; padding: 0 8px; }

  .user {
    display: flex;
    align-items: center;
    gap: 12px;
    padding: 0 16px 12px;
    overflow-wrap: anywhere;

    b { color: var(--textColorAccent); }
  }

  [role="menu"] { padding-top: 8px; border-top: 1px solid var(--borderColor); }

  [role="menuitem"] {
    width: 100%;
    padding: 8px 16px;
    border: 0;
    background: none;
    color: inherit;
    font: inherit;
    text-align: left;
    cursor: pointer;

    &:hover, &:focus-visible { background: var(--optionHover); color: var(--textColorAccent); outline: 0; }
  }
}
`,
});
