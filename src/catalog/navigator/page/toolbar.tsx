/*
 * Renders the bar above the tree: a menu for the folder that the tree is narrowed to, and icons
 * that other features contribute. The menu's options are derived from the drilled path in the
 * shared state, so a change of that path, from wherever it comes, changes the menu as well. A
 * choice goes the other way, as a uid passed to the drill-down function, and the bar keeps no
 * selection of its own.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { entityContextualDisplayNameInjectionToken } from "#catalog/entities/contracts.ts";
import { useUnmovedContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { rootEntity } from "#kube/entities/contracts.ts";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { navigatorToolbarIconsInjectionToken } from "../contracts.ts";
import { drillDownInjectable } from "./drilling.ts";
import { drilledPathInjectable } from "./state.ts";

/** Where the user has drilled to, and after it all that lies above. */
export const drillDownOptionsInjectable = make("navigator-drill-down-options", (di) => {
  const path = di.inject(drilledPathInjectable);
  const getName = di.inject(entityContextualDisplayNameInjectionToken);

  // The path runs from the root down and the menu from the current folder up. A path of root, A, B
  // gives B, A, "Everything". The toolbar relies on this order, as it takes the first option for
  // the selected one.
  return computed(() =>
    path
      .get()
      .map((entity) => ({
        value: entity.metadata.uid,
        label: entity === rootEntity ? "Everything" : getName(entity),
      }))
      .toReversed(),
  );
});

export const NavigatorToolbar = observer(() => {
  const options = useInject(drillDownOptionsInjectable).get();
  const drillDown = useInject(drillDownInjectable);
  const [icons, handlers] = useUnmovedContributions(navigatorToolbarIconsInjectionToken);

  return (
    <div className="NavigatorToolbar" data-testid="navigator-toolbar">
      <ToolbarSelect
        id="navigator-drilldown-menu"
        aria-label="Shown folder"
        className="drillDownMenu"
        options={options}
        value={options[0]?.value}
        onChange={(option) => option && drillDown(option.value)}
      />
      {icons.length > 0 && (
        <div className="icons" {...handlers}>
          {icons.map(({ id, Component }) => (
            <ContributionErrorBoundary
              key={id}
              surface="navigator-toolbar-icon"
              id={id}
              Contribution={Component}
            />
          ))}
        </div>
      )}
    </div>
  );
});
