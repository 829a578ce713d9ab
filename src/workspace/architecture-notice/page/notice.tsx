/*
 * Puts a dialog into the modal queue when the application runs translated on a Mac and the build
 * names a download page. The queue item combines two conditions: a box that holds whether the
 * notice may show, and the pending answer about translation. The dialog's buttons lead to two
 * actions, both of which tell telemetry, but only dismissing changes the box. The dismissal is
 * kept in that box alone, so it lasts as long as the container does.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  openLinkInBrowserInjectionToken,
  usingArm64TranslationInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import {
  buildSettingInjectionToken,
  isMacInjectable,
  normalizedPlatformArchitectureInjectable,
} from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { modalQueueItemInjectionToken } from "#ui/components/modal-queue/contracts.ts";
import { ConfirmDialog } from "#ui/components/modals/confirm-dialog.tsx";

/**
 * The platform and the setting are read once, for the starting value. On another platform, or with
 * an empty download page, the box starts as false and nothing in this module turns it on.
 */
export const architectureMismatchModalIsVisibleStateInjectable = make(
  "architecture-mismatch-modal-is-visible-state",
  (di) =>
    observable.box(
      di.inject(isMacInjectable) &&
        Boolean(di.inject(buildSettingInjectionToken, "OSTREL_DOWNLOAD_PAGE")),
    ),
);

/**
 * Both buttons report through here, so their events differ only in the action and share the name
 * and the architecture.
 */
export const tellOfArchitectureNoticeInjectable = make(
  "tell-of-architecture-mismatch-modal-action",
  (di) => (action: "dismiss" | "clicked_download") =>
    di.inject(tellTelemetryInjectionToken)({
      name: "arch_mismatch_modal_action",
      action,
      userInteraction: true,
      params: { architectureContext: di.inject(normalizedPlatformArchitectureInjectable) },
    }),
);

export const dismissArchitectureMismatchModalInjectable = make(
  "dismiss-architecture-mismatch-modal",
  (di) => () => {
    // The box is what the queue item observes, so setting it to false closes the dialog.
    // runInAction is there because MobX expects observable state to change within actions.
    runInAction(() => di.inject(architectureMismatchModalIsVisibleStateInjectable).set(false));
    di.inject(tellOfArchitectureNoticeInjectable)("dismiss");
  },
);

/**
 * The click is reported before the browser is asked to open the page, so it counts even if opening
 * fails. The visibility box is left alone, and the dialog stays until it is dismissed.
 */
export const onOpenWebsiteClickInjectable = make("on-open-website-click", (di) => async () => {
  di.inject(tellOfArchitectureNoticeInjectable)("clicked_download");
  await di.inject(openLinkInBrowserInjectionToken)(
    di.inject(buildSettingInjectionToken, "OSTREL_DOWNLOAD_PAGE"),
  );
});

export const ArchitectureMismatchModal = getInjectableComponent({
  id: "architecture-mismatch-modal",
  // The hooks run while the component renders, and the dialog receives the ready actions as cancel
  // and ok.
  Component: () => (
    <ConfirmDialog
      message={() => (
        <span data-architecture-mismatch-modal-test>
          Ostrel is currently running under Rosetta, which reduces performance and stability. We
          strongly recommend downloading the correct native version for your Mac architecture.
        </span>
      )}
      labelCancel="Dismiss"
      labelOk="Open Website"
      cancel={useInject(dismissArchitectureMismatchModalInjectable)}
      ok={useInject(onOpenWebsiteClickInjectable)}
    />
  ),
});

export const architectureMismatchModalRegistrationInjectable = getInjectable({
  id: "architecture-mismatch-modal-registration",
  injectionToken: modalQueueItemInjectionToken,
  instantiate: (di) => {
    const isVisible = di.inject(architectureMismatchModalIsVisibleStateInjectable);
    // Until the promise settles the answer counts as false, so users of a native build don't see
    // the notice flash up at the start.
    const isTranslated = asyncComputed({
      getValueFromObservedPromise: di.inject(usingArm64TranslationInjectionToken),
      valueWhenPending: false,
    });

    // isEnabled is computed, so the queue can react both when the answer arrives and when the user
    // dismisses. For example, true and false gives false while the check is pending, and true once
    // it has answered true.
    return {
      id: "architecture-mismatch-modal",
      Component: ArchitectureMismatchModal,
      isEnabled: computed(() => isVisible.get() && isTranslated.value.get()),
      orderNumber: 10_000,
    };
  },
});
