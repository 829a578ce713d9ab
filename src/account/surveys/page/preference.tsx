/*
 * Adds the switch for surveys to the telemetry page of the preferences. The setting and its setter
 * are promised, so the switch sits inside a Suspense boundary, with a disabled one in its place
 * until they are there.
 */
import { observer } from "mobx-react";
import { Suspense } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import {
  getPreferencePageItemInjectable,
  telemetryPreferencePageItemToken,
} from "#workspace/preferences/contracts.ts";
import { isSurveyEnabledInjectionToken, setSurveyEnabledInjectionToken } from "../contracts.ts";

/**
 * Shared by the real switch and its placeholder, so the text stays the same when one replaces the
 * other.
 */
const label = "Allow in-app surveys";

/**
 * A component of its own because suspending works only below the Suspense boundary: with these
 * hooks in the item itself, its fallback could not stand in.
 */
const SurveySwitch = observer(() => (
  <Switch
    checked={useInject(isSurveyEnabledInjectionToken)}
    onChange={useInject(setSurveyEnabledInjectionToken)}
  >
    {label}
  </Switch>
));

export const SurveyPreferenceItem = getInjectableComponent({
  id: "survey-preference-item-component",
  Component: () => (
    <Setting
      title="In-App Surveys"
      hint="This will allow you to participate in surveys to improve the Ostrel experience."
    >
      <Suspense
        fallback={
          <Switch checked={false} $disabled>
            {label}
          </Switch>
        }
      >
        <SurveySwitch />
      </Suspense>
    </Setting>
  ),
});

export const surveyPreferenceItemRegistrationInjectable = getPreferencePageItemInjectable(
  "survey-preference-item-registration",
  telemetryPreferencePageItemToken,
  { id: "survey-preference-item", orderNumber: 10, Component: SurveyPreferenceItem },
);
