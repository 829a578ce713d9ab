import type { Peer } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { pathOfFile } from "#desktop/page/path-of-file.ts";
import { startPage } from "#desktop/page/start-page.ts";

// A page that does what its test tells it: the text of a function's body, given the connection to main.
const services = createServices<Peer>();
const main = await startPage(services);

services.onRequest("run", (body) =>
  new Function("main", "services", "pathOfFile", `return (async () => { ${body} })()`)(
    main,
    services,
    pathOfFile,
  ),
);
