import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { startPage } from "#desktop/page/start-page.ts";
import { showLastTheme } from "#settings/themes/page/contracts.ts";

// The page of a window that only asks one question. Main tells it which.
showLastTheme();
await startPage(createServices<Peer>());
