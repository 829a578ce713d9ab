/*
 * Puts a bell into the top bar that opens a popover with the current notices. Opening and closing
 * is left to the browser's popover attributes, so the component keeps no state for it. The notices
 * come from an observable value, and the bell renders again when they change. Without the build
 * setting for the address, the bell isn't rendered at all.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { CloseIcon, NotificationsIcon } from "#ui/components/icons/named-icons.tsx";
import { Button, Div } from "#ui/elements/elements.ts";
import { rightItemInjectionToken } from "#workspace/top-bar/contracts.ts";
import { cloudNotificationsInjectable } from "./notices.ts";

/**
 * The bell, the close button and the popover have to share this id, as it is the only link between
 * them.
 */
const popoverId = "cloud-notifications";

/**
 * The click handler only reports to telemetry, because the popover target does the toggling. The
 * dot appears from the first notice on. In the key of a notice, the line break keeps title and
 * description apart, so "ab" with "c" differs from "a" with "bc".
 */
const Bell = observer(() => {
  const notices = useInject(cloudNotificationsInjectable).get();
  const tellTelemetry = useInject(tellTelemetryInjectionToken);

  return (
    <div className="Notices">
      <Button
        id="notifications-toggle"
        aria-label="Notifications"
        popoverTarget={popoverId}
        $size="xl"
        $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
        $interactive
        $onClick={() =>
          tellTelemetry({
            name: "show-cloud-notifications-menu",
            action: "telemetry",
            userInteraction: true,
          })
        }
      >
        <NotificationsIcon $size="l" />
        {notices.length > 0 && <span className="dot" />}
      </Button>
      <div id={popoverId} popover="auto">
        <header>
          Notifications
          <Button aria-label="Close" popoverTarget={popoverId} popoverTargetAction="hide">
            <CloseIcon $size="m" />
          </Button>
        </header>
        {notices.length === 0 && <p>No new notifications!</p>}
        {notices.map(({ title, description }) => (
          <Div key={`${title}\n${description}`} className="notice">
            <b>{title}</b>
            <p>{description}</p>
          </Div>
        ))}
      </div>
    </div>
  );
});

/** Shows what the makers tell, in builds that know where they do. */
export const CloudNotifications = getInjectableComponent({
  id: "cloud-notifications-component",
  // The check sits outside the bell, so that without an address the bell is never mounted and
  // doesn't ask for notices.
  Component: () => useInject(buildSettingInjectionToken, "OSTREL_NOTICES_ADDRESS") && <Bell />,
});

export const notificationsTopBarItemInjectable = getInjectable({
  id: "update-application-top-bar-item",
  injectionToken: rightItemInjectionToken,
  instantiate: () => ({ orderNumber: 100, Component: CloudNotifications }),
});

/**
 * The popover is placed by the anchor name that the button sets, so both names must agree. Its top
 * lies 26px below the top of the bell and its right edge 10px to the right of the bell's left
 * edge, so it spreads to the left. The zero margin replaces the browser's automatic one, which
 * would centre it.
 */
export const noticesStylesheet = asStylesheet({
  id: "workspace/notices",
  css: `
.Notices {
  #notifications-toggle { position: relative; anchor-name: --notices-bell; }

  .dot {
    position: absolute;
    top: 2px;
    right: 2px;
    width: 8px;
    height: 8px;
    border-radius: 50%;
    background: var(--colorWarning);
  }

  [popover] {
    position: fixed;
    position-anchor: --notices-bell;
    inset: calc(anchor(top) + 26px) calc(anchor(left) - 10px) auto auto;
    width: 300px;
    max-height: 80vh;
    margin: 0;
    padding: 0;
    overflow: auto;
    border: 1px solid var(--borderColor);
    border-radius: 4px;
    background: var(--backgroundPrimary);
    color: var(--textColorPrimary);
    box-shadow: 0 8px 24px rgb(0 0 0 / 0.3);
    overflow-wrap: anywhere;

    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      color: var(--textColorAccent);
      font-weight: 600;
    }

    > * { padding: 12px 16px; }
    > * + * { border-top: 1px solid var(--borderColor); }
    b { color: var(--textColorAccent); }
    .notice > p { margin-top: 4px; }
  }
}
`,
});
