/*
 * Builds the Telemetry page of the preferences: its tab and one block with the switch for usage
 * tracking. The switch shows the current state and stays disabled until the setting is known, so
 * that nobody changes a value that isn't there yet. A click goes to the handler, which stores the
 * choice and reports it as an event.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  isTelemetryEnabledReactiveInjectionToken,
  sendTelemetryEventInjectionToken,
  setTelemetryEnabledInjectionToken,
  telemetrySettingIsKnownInjectionToken,
} from "#core/telemetry/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import {
  getPreferencePageItemInjectable,
  getPreferenceTabInjectable,
  telemetryPreferencePageItemToken,
} from "#workspace/preferences/contracts.ts";

export const telemetryPreferenceTabInjectable = getPreferenceTabInjectable(
  "telemetry-preference-tab",
  { id: "telemetry-tab", kind: "telemetry", label: "Telemetry", orderNumber: 60 },
);

/**
 * The sender and the setter are awaited before the handler is returned. The handler itself then
 * runs without a pause, so nothing can come between its two steps.
 */
export const onTelemetryPreferenceClickInjectable = make(
  "on-telemetry-preference-click",
  async (di) => {
    // Takes the first sender. If there is none, `send` is `undefined` and the choice is stored
    // without an event.
    const [send] = await Promise.all(di.injectMany(sendTelemetryEventInjectionToken));
    const setEnabled = await di.inject(setTelemetryEnabledInjectionToken);

    // Both events are sent while telemetry is on.
    return (isEnabled: boolean) => {
      if (isEnabled) {
        setEnabled(true);
        send?.({ name: "telemetry", action: "enabled", userInteraction: true });
      } else {
        // Has to come before the setter, the reverse of the branch above: afterwards telemetry
        // would already be off.
        send?.({ name: "telemetry", action: "disabled", userInteraction: true });
        setEnabled(false);
      }
    };
  },
);

export const TelemetryPreferenceItem = getInjectableComponent({
  id: "telemetry-preference-item-component",
  Component: observer(() => (
    <Setting
      title="Telemetry & usage tracking"
      hint="Telemetry & usage data is collected to continuously improve the Ostrel experience."
    >
      <Switch
        checked={useInject(isTelemetryEnabledReactiveInjectionToken)}
        $disabled={!useInject(telemetrySettingIsKnownInjectionToken).get()}
        onChange={useInject(onTelemetryPreferenceClickInjectable)}
      >
        Allow telemetry & usage tracking
      </Switch>
    </Setting>
  )),
});

/**
 * For the user alone, as agreeing to telemetry is a matter of consent.
 */
export const telemetryPreferenceItemInjectable = getPreferencePageItemInjectable(
  "telemetry-preference-item-registration",
  telemetryPreferencePageItemToken,
  {
    id: "telemetry-preference-item",
    orderNumber: 20,
    Component: TelemetryPreferenceItem,
    isForUserAlone: true,
  },
);
