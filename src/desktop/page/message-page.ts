import type { Peer } from "../connection/peer.ts";
import { createServices } from "../connection/services.ts";
import { startPage } from "./start-page.ts";

// The page of a window that only asks one question. Main tells it which.
await startPage(createServices<Peer>());
