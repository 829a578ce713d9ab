import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { connectToMain } from "#desktop/window/connect.ts";
import { pathOfFile } from "#desktop/window/path-of-file.ts";
import { tellPageState } from "#desktop/window/tell-page-state.ts";

// A page that does what its test tells it: the text of a function's body, given the connection to main.
const services = createServices<Peer>();
const main = await connectToMain(services);

services.onRequest("run", (body) =>
  new Function("main", "pathOfFile", `return (async () => { ${body} })()`)(main, pathOfFile),
);
tellPageState(main);
main.send("ready");
