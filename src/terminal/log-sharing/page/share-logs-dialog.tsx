/*
 * Puts a share button into the toolbar of pod logs and shows the dialog that uploads the visible
 * lines and copies the resulting link. The button hands its tab to the opener, which writes it
 * into a small observable state; the dialog component observes that state and mounts its inner
 * part while a tab is set. The first click on the main button uploads, and later clicks copy the
 * link already received. Telemetry runs beside these steps and is not waited for before the user
 * sees a result.
 */
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useState } from "react";
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
} from "#core/telemetry/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onCancel } from "#core/utilities/page/keyboard.ts";
import { logsToolbarItemInjectionToken } from "#terminal/pod-logs/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  KeyboardArrowDownIcon,
  KeyboardArrowRightIcon,
  ShareIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import {
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
} from "#ui/components/modals/dialog.tsx";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import { logSharingConfigInjectable, uploadLogsSnapshotInjectable } from "./upload-logs.ts";

/** How long the user is told that the link is copied, in milliseconds. */
const copiedTime = 2_000;

type DialogState = { isOpen: boolean; tabData: DockTabProps | undefined };

/**
 * The opener and the dialog meet in this state alone. Both fields are set together: an open dialog
 * has a tab, a closed one has none.
 */
export const shareLogsDialogStateInjectable = make("share-logs-dialog-state", () =>
  observable<DialogState>({ isOpen: false, tabData: undefined }),
);

export const tellOfLogSharingInjectable = make(
  "tell-of-log-sharing",
  (di) => async (event: TelemetryEvent) => {
    // The senders are resolved one after another, in the order of injection. With none registered
    // the loop does nothing. What a sender returns is not awaited, so the promise given back tells
    // that the event was handed over, not that it has arrived.
    for (const send of di.injectMany(sendTelemetryEventInjectionToken)) {
      (await send)(event);
    }
  },
);

export const openShareLogsDialogInjectable = make(
  "open-share-logs-dialog",
  (di) => (tabData: DockTabProps) => {
    const state = di.inject(shareLogsDialogStateInjectable);
    // One action for both fields, so that observers never render with the dialog open and the tab
    // still that of before.
    runInAction(() => Object.assign(state, { isOpen: true, tabData }));
    void di.inject(tellOfLogSharingInjectable)({
      action: "opened",
      name: "share-logs-dialog",
      userInteraction: true,
    });
  },
);

const OpenDialog = ({ tab, close }: { readonly tab: DockTabProps; readonly close: () => void }) => {
  const upload = useInject(uploadLogsSnapshotInjectable);
  const copyToClipboard = useInject(copyToClipboardInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const setTimer = useInject(setControlledTimeoutInjectionToken);
  const tell = useInject(tellOfLogSharingInjectable);
  const [isBusy, setIsBusy] = useState(false);
  // Undefined until an upload succeeds; copyLink decides by it whether to upload or just to copy.
  const [link, setLink] = useState<string>();
  const [isCopied, setIsCopied] = useState(false);
  const [saysMore, setSaysMore] = useState(false);

  // Serves a fresh link as well as a known one, so the button says "Link copied!" for two seconds
  // in both cases.
  const copy = (text: string) => {
    copyToClipboard(text);
    setIsCopied(true);
    setTimer(() => setIsCopied(false), copiedTime);
  };

  const share = async () => {
    setIsBusy(true);
    void tell({ name: "share-logs-upload", action: "started", userInteraction: true });
    // An upload can fail in two ways: with a Result that is not ok, or by rejecting. The catch
    // gives a rejection the shape of the former, so one branch below reports both, and the line
    // that ends the busy state is reached after either.
    const uploaded = await upload(tab).catch((error) => ({ isOk: false as const, error }));

    if (uploaded.isOk) {
      setLink(uploaded.value);
      copy(uploaded.value);
      void tell({ name: "share-logs-upload", action: "succeeded", userInteraction: false });
    } else {
      // The same text goes to the notification and to telemetry. The link stays undefined here, so
      // the next click tries the upload again.
      const reason = formatUnknownError(uploaded.error);
      showError(`Failed to share logs: ${reason}`);
      void tell({
        name: "share-logs-upload",
        action: "failed",
        userInteraction: false,
        params: { reason },
      });
    }

    // Stands after both branches, since a failure too must enable the buttons again.
    setIsBusy(false);
  };

  const copyLink = () => {
    // While the dialog stays open, a second click copies the first link and sends nothing. Lines
    // that have come since are therefore not behind it; closing and opening the dialog again
    // begins without a link.
    if (link === undefined) {
      return share();
    }

    copy(link);

    return tell({ name: "share-logs-link", action: "copied", userInteraction: true });
  };

  // The busy state disables the two buttons, but not the closing by the dialog itself or by the
  // keyboard. Closing does not cancel a running upload: its link is still copied once it arrives.
  // In the label, "Link copied!" takes precedence over "Copying...".
  return (
    <Dialog isOpen close={close}>
      <Div {...forUserAlone} onKeyDown={onCancel(close)}>
        <DialogHeader>
          Share Logs <Badge label="(Tech Preview)" />
        </DialogHeader>
        <DialogContent $flex={{ direction: "vertical", gap: "m" }}>
          <P>
            Create a shareable link to the currently visible logs. The logs can be viewed in any
            browser.
          </P>
          <Button
            $flex={{ verticalAlign: "center", gap: "xs" }}
            aria-expanded={saysMore}
            $onClick={() => setSaysMore(!saysMore)}
          >
            {saysMore ? <KeyboardArrowDownIcon $size="m" /> : <KeyboardArrowRightIcon $size="m" />}
            More information
          </Button>
          {saysMore && (
            <P>
              <em>
                This feature is designed for collaboration and troubleshooting. Be mindful of what
                information is visible in your logs before sharing. Review your organization's
                policies regarding external sharing of operational data.
              </em>
            </P>
          )}
        </DialogContent>
        <DialogFooter>
          <PlainButton $enabled={!isBusy} $onClick={close}>
            Close
          </PlainButton>
          <PrimaryButton autoFocus $enabled={!isBusy} $onClick={copyLink}>
            {isCopied ? "Link copied!" : isBusy ? "Copying..." : "Copy Link"}
          </PrimaryButton>
        </DialogFooter>
      </Div>
    </Dialog>
  );
};

const ShareLogsDialog = observer(() => {
  const state = useInject(shareLogsDialogStateInjectable);
  const close = () =>
    runInAction(() => Object.assign(state, { isOpen: false, tabData: undefined }));

  // The inner dialog is mounted just while it is open, so its link, busy state and unfolded text
  // start afresh at the next opening. The check of the tab also narrows its type from undefined.
  return state.isOpen && state.tabData && <OpenDialog tab={state.tabData} close={close} />;
});

export const shareLogsDialogInjectable = getInjectable({
  id: "share-logs-dialog",
  injectionToken: reactApplicationChildInjectionToken,
  instantiate: () => ShareLogsDialog,
});

/**
 * The toolbar renders its items with the props of the dock tab, so the whole props object is the
 * tab to share.
 */
const ShareLogsButton = (tab: DockTabProps) => {
  const openDialog = useInject(openShareLogsDialogInjectable);

  return (
    <ToolbarButton
      Icon={ShareIcon}
      $color="primary"
      $tooltip="Share Logs (Tech Preview)"
      aria-label="Share Logs (Tech Preview)"
      data-testid="share-logs-button"
      $onClick={() => openDialog(tab)}
    />
  );
};

export const shareLogsButtonInjectable = getInjectable({
  id: "share-logs-button",
  injectionToken: logsToolbarItemInjectionToken,
  instantiate: (di) => {
    const { postUrl } = di.inject(logSharingConfigInjectable);
    const { frontendURL } = di.inject(ostrelPlatformConfigInjectionToken);

    // The button needs both addresses: with either one empty or absent, isEnabled is false. The
    // answer is wrapped in a computed value because toolbar items have to carry it in that form.
    return {
      id: "share-logs-button",
      orderNumber: 100,
      // Only who is signed in can share them.
      isEnabled: computed(() => Boolean(postUrl && frontendURL)),
      Component: ShareLogsButton,
    };
  },
});
