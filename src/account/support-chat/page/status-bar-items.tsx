/*
 * Puts two buttons for support into the status bar. The first toggles the chat and shows a spinner
 * in place of its icon while the chat loads, and the second sends the request to export logs. Both
 * are registered under the status bar's token, and the chat's state in support-chat.ts drives what
 * they show.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Button } from "#ui/elements/elements.ts";
import { statusBarItemInjectionToken } from "#workspace/status-bar/contracts.ts";
import {
  exportLogsInjectable,
  isChatOpenInjectable,
  supportChatInjectable,
} from "./support-chat.ts";

/** Opens the chat with support, and closes it. */
export const Chat = getInjectableComponent({
  id: "chat",
  Component: observer(() => {
    // isLoading is an observable box, so the component has to be an observer: reading the box
    // while rendering is what swaps the spinner and the icon.
    const { isLoading, toggle } = useInject(supportChatInjectable);

    return (
      <Button id="myLauncher" $flex={{ verticalAlign: "center", gap: "xxs" }} $onClick={toggle}>
        {isLoading.get() ? (
          <Spinner $size="m" />
        ) : (
          <Icon small material="support" id="support-status-icon" />
        )}
        Support
      </Button>
    );
  }),
});

export const chatStatusBarItemInjectable = getInjectable({
  id: "chat-status-bar-item",
  injectionToken: statusBarItemInjectionToken,
  // Visibility is a plain boolean here, worked out once when the item is made: without a chat host
  // in the build there is no button.
  instantiate: (di) => ({
    Component: Chat,
    position: "right" as const,
    orderNumber: 100,
    isVisible: Boolean(di.inject(buildSettingInjectionToken, "OSTREL_SUPPORT_CHAT_HOST")),
  }),
});

const ExportLogs = () => (
  <Button
    id="supportExportLogs"
    $flex={{ verticalAlign: "center", gap: "xxs" }}
    $onClick={useInject(exportLogsInjectable)}
  >
    <Icon small material="download" id="support-log-export-icon" />
    Export Support Logs
  </Button>
);

/** The button that exports the logs, which support asks for in the chat. */
export const logExportStatusBarItemInjectable = getInjectable({
  id: "log-export-status-bar-item",
  injectionToken: statusBarItemInjectionToken,
  // Here isVisible is the observable box itself and not its value, so the button can come and go
  // with the chat.
  instantiate: (di) => ({
    Component: ExportLogs,
    position: "right" as const,
    orderNumber: 99,
    isVisible: di.inject(isChatOpenInjectable),
  }),
});
