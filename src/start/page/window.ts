/*
 * Starts a window's page: it connects to the main process, fetches the first answers, fills a
 * container, starts the window and then brings the later areas. The steps run strictly in turn,
 * since each builds on what the ones before set up. A failure in any of them, the later areas
 * included, ends in the one handler at the bottom. The hook is imported first because modules are
 * evaluated in the order of their imports, and React comes with later ones.
 */
import "./react-hook.ts";

import { developmentOnlyTag, getBlock } from "#core/container/blocking.ts";
import { createContainer } from "#core/container/container.ts";
import { blockInjectablesOfOtherOperatingSystems } from "#core/container/for-operating-systems.ts";
import { provide } from "#core/container/injectable.ts";
import {
  mainProcessInjectionToken,
  pageServicesInjectionToken,
} from "#core/desktop-access/page/contracts.ts";
import { firstAnswersChannel } from "#core/messaging/contracts.ts";
import { firstAnswersInjectionToken } from "#core/messaging/page/contracts.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { platformFactsChannel } from "#core/processes/contracts.ts";
import {
  startWindowInjectionToken,
  tellWhyWindowCouldNotStart,
} from "#core/processes/page/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { startPage } from "#desktop/page/start-page.ts";
import { endAbandonedDrawings } from "./abandoned-drawings.ts";
import { loadLaterFeatures } from "./load-later-features.ts";
import { registerOstrelApplication } from "./register-application.ts";

const start = async () => {
  // Before anything is drawn, since earlier drawings would have gone to the library's own
  // registry.
  endAbandonedDrawings();
  const services = createServices<Peer>();
  const mainProcess = await startPage(services);
  // The answers come in one object keyed by channel id, so the platform facts below need no
  // request of their own.
  const firstAnswers = new Map(
    Object.entries((await mainProcess.request(firstAnswersChannel.id)) as object),
  );
  const facts = firstAnswers.get(platformFactsChannel.id) as PlatformFacts;

  const di = createContainer("window");
  di.permitSideEffects();
  di.register(
    provide(pageServicesInjectionToken, () => services),
    provide(mainProcessInjectionToken, () => mainProcess),
    provide(platformFactsInjectionToken, () => facts),
    provide(firstAnswersInjectionToken, () => firstAnswers),
  );

  // This block and the next go in before the features are registered.
  if (facts.nodeEnv !== "development") {
    di.register(getBlock(developmentOnlyTag));
  }

  blockInjectablesOfOtherOperatingSystems(di, facts.platform);
  registerOstrelApplication(di);

  await di.inject(startWindowInjectionToken)();
  await loadLaterFeatures(di);
};

start().catch(async (error: unknown) => {
  console.error(error);
  // Awaited, so that the page isn't reloaded before this has settled.
  await tellWhyWindowCouldNotStart(formatUnknownError(error));
  location.reload();
});
