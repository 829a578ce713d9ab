import { observable, runInAction } from "mobx";
import {
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-shell/main/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { takesAddressesMessage } from "../takes-addresses.ts";

/** Whether the application window has a page that takes addresses. */
export const rendererLoadedInjectable = getInjectable({
  id: "renderer-loaded",
  instantiate: () => observable.box(false),
});

export const followingOfApplicationWindow = getTemporalStartableStoppable({
  id: "following-of-application-window",
  getStartAndGetStopper: (di) => () => {
    const rendererLoaded = di.inject(rendererLoadedInjectable);
    const { services } = di.inject(desktopInjectionToken);

    return services.onMessage(takesAddressesMessage, (_message, window) => {
      runInAction(() => rendererLoaded.set(true));
      const stop = window.on("pageGone", () => {
        stop();
        runInAction(() => rendererLoaded.set(false));
      });
    });
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
