/*
 * Keeps the desktop's menu in step with the tree of menu items. From the load of the application
 * until the back end quits, a reaction watches the tree, turns each new one into a template and
 * sets it.
 */
import { reaction } from "mobx";
import {
  onLoadOfApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { setApplicationMenuInjectable } from "#core/desktop-operations/main/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import {
  applicationMenuItemCompositeInjectionToken,
  getApplicationMenuTemplateInjectionToken,
} from "../contracts.ts";

/** A feature that comes or goes changes many items at once. */
const timeToGatherChanges = 100;

export const applicationMenuReactivity = getTemporalStartableStoppable({
  id: "application-menu-reactivity",
  getStartAndGetStopper: (di) => () => {
    const menus = di.inject(applicationMenuItemCompositeInjectionToken);
    const getTemplate = di.inject(getApplicationMenuTemplateInjectionToken);
    const setApplicationMenu = di.inject(setApplicationMenuInjectable);

    // The first menu is set without delay; later changes wait 100 ms and end in one update. The
    // disposer that `reaction` returns serves as the stopper.
    return reaction(
      () => menus.get(),
      (current) => setApplicationMenu(getTemplate(current)),
      { fireImmediately: true, delay: timeToGatherChanges },
    );
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onQuitOfBackEndInjectionToken,
});
