/*
 * Connects the window to main, shows its status text and keeps that up to date, then tells main
 * the page's state.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { createRoot } from "react-dom/client";
import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { connectToMain } from "#desktop/window/connect.ts";
import { tellPageState } from "#desktop/window/tell-page-state.ts";

const services = createServices<Peer>();
const status = observable.box("");
const setStatus = (value: unknown) => runInAction(() => status.set(String(value)));

const Status = observer(() => <output>{status.get()}</output>);

const main = await connectToMain(services);
services.onMessage("status", setStatus);
// Messages bring only later changes, so the present status is asked for once, with the listener
// already in place.
setStatus(await main.request("status"));
tellPageState(main);
createRoot(document.querySelector("#app") as Element).render(<Status />);
