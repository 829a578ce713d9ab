import { provide } from "#core/container/injectable.ts";
import { applicationWindowId, thisWindowIdInjectionToken, type WindowId } from "../contracts.ts";

/** Main asks windows for what its menus offer, as the application window would. */
export const windowIdOfMainInjectable = provide(
  thisWindowIdInjectionToken,
  (): WindowId => applicationWindowId,
);
