/*
 * Adds a block to the App page with the switch for telling clusters apart by colour. The switch is
 * given the preference box to read from and a separate injectable to write with, and both lead to
 * the same box.
 */
import { action } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { enableClusterColorDifferenceInjectable } from "#settings/user-preferences/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import {
  applicationPreferencePageItemToken,
  getPreferencePageItemInjectable,
} from "#workspace/preferences/contracts.ts";

export const setClusterColourDifferenceIsEnabledInjectable = make(
  "toggle-cluster-colour-difference-is-enabled",
  (di) => {
    const preference = di.inject(enableClusterColorDifferenceInjectable);

    // Sets the value it is given and doesn't flip the stored one, whatever the id says: two calls
    // with `true` leave the preference on. `action` lets event handlers call it without wrapping
    // the write themselves.
    return action((isEnabled: boolean) => preference.set(isEnabled));
  },
);

const ClusterColorDifference = observer(() => (
  <Setting
    id="cluster-color-difference"
    title="Colorized Clusters"
    hint="A specific color can be set in the cluster settings."
  >
    <Switch
      checked={useInject(enableClusterColorDifferenceInjectable)}
      onChange={useInject(setClusterColourDifferenceIsEnabledInjectable)}
    >
      Differentiate Kubernetes clusters by color
    </Switch>
  </Setting>
));

export const clusterColorDifferencePreferenceItemInjectable = getPreferencePageItemInjectable(
  "cluster-color-difference-preference-item",
  applicationPreferencePageItemToken,
  { id: "cluster-tabs-color-difference", orderNumber: 20, Component: ClusterColorDifference },
);
