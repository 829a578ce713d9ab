/*
 * Starts the page and shows the latest status text that arrives as a message, empty until the
 * first one.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { startPage } from "#desktop/window/start-page.ts";

const status = observable.box("");
const Status = observer(() => createElement("output", {}, status.get()));

const services = createServices<Peer>();
// Listens before the page starts, so that a status sent meanwhile isn't missed.
services.onMessage("status", (value) => runInAction(() => status.set(String(value))));

await startPage(services);
createRoot(document.querySelector("#app") as Element).render(createElement(Status));
