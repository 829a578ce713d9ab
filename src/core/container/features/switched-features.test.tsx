/*
 * Renders panels from features in a browser and switches one of them by its flag while the window
 * stays open. `Panels` draws whatever is registered on `panelToken`, and every panel shows the
 * same counter from `visitsFeature`, on which the panel features depend. The counter therefore
 * reveals whether a shared dependency outlives a feature that leaves.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { expect, it } from "vitest";
import { render } from "vitest-browser-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { DiContextProvider, useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { createContainer } from "../container.ts";
import { getInjectable2, make } from "../injectable.ts";
import { getInjectionToken } from "../injection-token.ts";
import { featureFlagInjectionToken, getFeature } from "./feature.ts";
import { preventRegistrationOfNonProductionOverrides } from "./feature-flagged.ts";
import { registerFeature } from "./register-feature.ts";

const panelToken = getInjectionToken<ComponentType>({ id: "panel" });

/**
 * As an observer it renders again when the set of injected panels changes, which is how a flag
 * reaches the screen.
 */
const Panels = observer(() =>
  useInject(computedInjectManyWithMetaInjectionToken)(panelToken)
    .get()
    .map(({ instance: Panel, meta }) => <Panel key={meta.id} />),
);

const visitsInjectable = make("visits", () => observable.box(0));

const visitsFeature = getFeature({
  id: "visits-feature",
  register: (di) => di.register(visitsInjectable),
});

/** Shows a button that counts visits, once its label has been loaded. */
const getPanelFeature = (id: string, loadLabel: () => Promise<string>) => {
  // Made anew for each feature, so the panels load their labels independently of one another.
  const labelInjectable = make("label", loadLabel);

  const Panel = getInjectableComponent({
    id: "panel",
    injectionToken: panelToken,
    Component: observer(() => {
      const visits = useInject(visitsInjectable);
      const label = useInject(labelInjectable);

      return (
        <button type="button" onClick={() => runInAction(() => visits.set(visits.get() + 1))}>
          {label}: {visits.get()}
        </button>
      );
    }),
    PlaceholderComponent: () => `Loading ${id}`,
  });

  return getFeature({
    id,
    register: (di) => di.register(labelInjectable, Panel),
    dependencies: [visitsFeature],
  });
};

it("lets features come and go in an open window with their flags, and leaves alone what others need", async () => {
  const isPodsOn = observable.box(true);
  const podsLabel = Promise.withResolvers<string>();
  const di = createContainer("window");
  preventRegistrationOfNonProductionOverrides(di);
  di.register(
    getInjectable2({
      id: "are-pods-on",
      injectionToken: featureFlagInjectionToken.for("pods"),
      instantiate: () => () => isPodsOn,
    }),
  );
  registerFeature(
    di,
    getPanelFeature("pods", () => podsLabel.promise),
    getPanelFeature("nodes", async () => "Nodes"),
  );

  const screen = await render(
    <DiContextProvider value={di}>
      <Panels />
    </DiContextProvider>,
  );
  const getText = () => screen.container.textContent;
  // The texts of the panels run together. The label of pods is still pending, and that must not
  // hold up nodes.
  await expect.poll(getText).toBe("Loading podsNodes: 0");
  podsLabel.resolve("Pods");
  await expect.poll(getText).toBe("Pods: 0Nodes: 0");

  runInAction(() => isPodsOn.set(false));
  // Finds the button without a name, which works because the panel of nodes is the only one left.
  await screen.getByRole("button").click();
  await expect.poll(getText).toBe("Nodes: 1");

  runInAction(() => isPodsOn.set(true));
  // The count is still 1, since nodes kept `visitsFeature` registered meanwhile. Pods now comes
  // after nodes, because it was registered again later.
  await screen.getByRole("button", { name: "Pods: 1" }).click();
  await expect.poll(getText).toBe("Nodes: 2Pods: 2");
});
