import { when } from "mobx";
import { navigatorItemDropDownMenuKind } from "#catalog/navigator-items/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isWindowIncomplete } from "#shell/window-messaging/contracts.ts";
import { dropDownMenuItemInjectionToken } from "#ui/components/drop-down-menu/contracts.ts";

/** Has a menu without items wait for the feature that knows them, since a row may be there before that. */
export const awaitedMenuItemsInjectable = getInjectable({
  id: "awaited-navigator-menu-items",
  injectionToken: dropDownMenuItemInjectionToken.for(navigatorItemDropDownMenuKind),
  instantiate: (di) => {
    const getAll = di.inject(computedInjectManyInjectionToken);

    return async () => {
      await when(() => !isWindowIncomplete(getAll));

      return [];
    };
  },
});
