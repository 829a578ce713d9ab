/*
 * Asks main for the descriptor of a window, open or closed, and has the window's kind turn the
 * params into something that can be kept. The two variants differ in the channel that they ask
 * over. There is no result for the application window, nor when main has no descriptor, the kind
 * isn't registered or the kind describes nothing.
 */
import { make, provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { subWindowReopeningInjectionToken } from "#shell/sub-windows/kinds/contracts.ts";
import {
  describeClosedWindowInjectionToken,
  type WindowReopening,
} from "#shell/sub-windows/layouts/contracts.ts";
import { isApplicationWindow, type WindowId } from "#shell/window-messaging/contracts.ts";
import {
  describeClosedSubWindowChannel,
  getOpening,
  subWindowDescriptorChannel,
} from "../channels.ts";
import { toSubWindowRef } from "../contracts.ts";

/** Turns what main knows of a sub-window into what it can be opened again from. */
export const describeWindowInjectable = make("describe-window", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return async (
    window: WindowId,
    channel: typeof subWindowDescriptorChannel,
  ): Promise<WindowReopening | undefined> => {
    if (isApplicationWindow(window)) {
      return undefined;
    }

    const ref = toSubWindowRef(window);
    const descriptor = await request(channel, ref);
    // Asking for many gives an empty list for an unknown kind, where asking for one would need it
    // to be registered.
    const [kind] = di.injectMany(subWindowReopeningInjectionToken.for(ref.kindId));

    if (!descriptor || !kind) {
      return undefined;
    }

    const { params, version, title, isNamedFromOutside, continuesOpeningOf } = descriptor;
    const kept = await kind.describe(params, version);

    // The name is set just for a title from outside, so that reopening gives it again. The opening
    // is handed on as well: if B continues A, what is kept of B names A, and a window reopened
    // from it continues A too.
    return (
      kept && {
        kindId: ref.kindId,
        title,
        ...(isNamedFromOutside && { name: title }),
        opening: getOpening({ ...ref, continuesOpeningOf }),
        kept,
      }
    );
  };
});

export const describeOpenWindowInjectable = make("describe-open-window", (di) => {
  const describe = di.inject(describeWindowInjectable);

  return (window: WindowId) => describe(window, subWindowDescriptorChannel);
});

export const describeClosedWindowInjectable = provide(describeClosedWindowInjectionToken, (di) => {
  const describe = di.inject(describeWindowInjectable);

  return (window) => describe(window, describeClosedSubWindowChannel);
});
