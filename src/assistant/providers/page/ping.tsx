/*
 * Tries the connection of a provider at the press of a button, tells the user how it went and
 * reports the same to telemetry. The button runs the ping that is registered for its kind, and
 * success and failure both end in the one tracking function. That function adds the mode and
 * origin from a shared observable box, which the modal's opener fills and empties; the button
 * itself doesn't touch it.
 */
import { observable } from "mobx";
import { useState } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  aiProviderInstanceModalTelemetryContextInjectionToken,
  pingAiProviderForKindInjectionToken,
} from "../contracts.ts";

/**
 * The box starts out undefined. With deep set to false, MobX keeps the object as it was given and
 * observes only its replacement, so a change must set a new object.
 */
export const aiProviderInstanceModalTelemetryContextInjectable = provide(
  aiProviderInstanceModalTelemetryContextInjectionToken,
  () => observable.box(undefined, { deep: false }),
);

export const trackPingResultInjectable = make(
  "track-ping-result",
  (di) => (aiProviderKind: string, success: boolean, error?: string) => {
    // Without a context the fallback to an empty object leaves mode and uiOrigin undefined, where
    // destructuring undefined would throw.
    const { mode, uiOrigin } =
      asNonReactive(di.inject(aiProviderInstanceModalTelemetryContextInjectionToken)) ?? {};

    // The error passes through blankCredentials before it is reported. Without an error nothing is
    // spread, so the event of a success has no such key.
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

    const [isTesting, setIsTesting] = useState(false);

    const test = async () => {
      // What became of the last try takes the place of what became of the one before.
      const id = `ping ${aiProviderKind}`;
      // Disables the button while a ping runs, so another press can't start a second one beside
      // it.
      setIsTesting(true);

      try {
        await ping();
        showSuccess("Connection successful", { id });
        track(aiProviderKind, true);
      } catch (error) {
        // One text serves both the notification and telemetry, which blanks credentials in its own
        // copy.
        const message = getMessageOfError(error);
        showError(`Connection failed: ${message}`, { id });
        track(aiProviderKind, false, message);
      } finally {
        // Runs after either outcome, so the user can try again after a failure.
        setIsTesting(false);
      }
    };

    return (
      <PlainButton
        $enabled={!isTesting}
        $tooltip="Test connection to verify your configuration"
        $onClick={test}
      >
        {isTesting && <Spinner $size="m" />}
        Test
      </PlainButton>
    );
  },
});
