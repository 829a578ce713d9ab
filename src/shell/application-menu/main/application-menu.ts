import { reaction } from "mobx";
import {
  onLoadOfApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { setApplicationMenuInjectable } from "#core/desktop-operations/main/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { getApplicationMenuTemplate } from "./menu-template.ts";
import { applicationMenuItemCompositeInjectable } from "./menu-tree.ts";

/** A feature that comes or goes changes many items at once. */
const timeToGatherChanges = 100;

export const applicationMenuReactivity = getTemporalStartableStoppable({
  id: "application-menu-reactivity",
  getStartAndGetStopper: (di) => () => {
    const menus = di.inject(applicationMenuItemCompositeInjectable);
    const setApplicationMenu = di.inject(setApplicationMenuInjectable);

    return reaction(
      () => menus.get(),
      (current) => setApplicationMenu(getApplicationMenuTemplate(current)),
      { fireImmediately: true, delay: timeToGatherChanges },
    );
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onQuitOfBackEndInjectionToken,
});
