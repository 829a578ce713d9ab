import { observable } from "mobx";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";
import { AsyncButton } from "#ui/components/buttons/button.tsx";
import {
  aiProviderInstanceModalTelemetryContextInjectionToken,
  pingAiProviderForKindInjectionToken,
} from "../contracts.ts";

export const aiProviderInstanceModalTelemetryContextInjectable = provide(
  aiProviderInstanceModalTelemetryContextInjectionToken,
  () => observable.box(undefined, { deep: false }),
);

export const trackPingResultInjectable = make(
  "track-ping-result",
  (di) => (aiProviderKind: string, success: boolean, error?: string) => {
    const { mode, uiOrigin } =
      asNonReactive(di.inject(aiProviderInstanceModalTelemetryContextInjectionToken)) ?? {};

    di.inject(tellTelemetryInjectionToken)({
      name: "orvex",
      action: "ping-provider",
      userInteraction: true,
      params: {
        aiProviderKind,
        success,
        mode,
        uiOrigin,
        ...(error && { error: blankCredentials(error) }),
      },
    });
  },
);

/** Tries whether the provider answers as it is set up in the form. */
export const PingButton = getInjectableComponent<{ readonly aiProviderKind: string }>({
  id: "ping-button",
  Component: ({ aiProviderKind }) => {
    const ping = useInject(pingAiProviderForKindInjectionToken.for(aiProviderKind));
    const track = useInject(trackPingResultInjectable);
    const showSuccess = useInject(showSuccessNotificationInjectionToken);
    const showError = useInject(showErrorNotificationInjectionToken);

    const test = async () => {
      try {
        await ping();
        showSuccess("Connection successful");
        track(aiProviderKind, true);
      } catch (error) {
        const message = error instanceof Error ? error.message : String(error);
        showError(`Connection failed: ${message}`);
        track(aiProviderKind, false, message);
      }
    };

    return (
      <AsyncButton
        outlined
        label="Test"
        $tooltip="Test connection to verify your configuration"
        onClick={test}
      />
    );
  },
});
