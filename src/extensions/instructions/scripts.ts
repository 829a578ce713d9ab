/*
 * Builds the source of two Node.js scripts that post JSON to the running application through its
 * local socket. One reports a missing capability, the other asks for Publish and waits for the
 * outcome. Both are joined from shared pieces, a header, the reading of options and `send`,
 * followed by code of their own. The pieces use each other's names, such as `httpRequest` and
 * `getOption`, so they have to stay together. Escaped `\${` belongs to the written script, while a
 * plain `${` is filled in here.
 */
import {
  instructionsFolder,
  missingCapabilityAreas,
  missingCapabilityTelemetryEvent,
  publishExtensionScriptFileName,
  reportMissingCapabilityScriptFileName,
} from "./contracts.ts";

// Scripts with which AI tools talk to the running application

const getHeader = (purpose: string) => `// Ostrel writes this file at every start. Don't edit it.
//
${purpose
  .split("\n")
  .map((line) => `// ${line}`)
  .join("\n")}
`;

/** Reads pairs such as \`--area clusters\`. */
const getReadingOfOptions = (usage: string) => `
const usage = ${JSON.stringify(usage)};
const endWithUsage = () => {
  console.error(usage);
  process.exit(2);
};

const options = {};
for (let index = 2; index < process.argv.length; index += 2) {
  const word = process.argv[index];
  if (!word.startsWith("--")) {
    endWithUsage();
  }
  options[word.slice(2)] = (process.argv[index + 1] ?? "").trim();
}
const getOption = (name) => options[name] || undefined;
`;

/** The path of a socket can't be long. From within its folder it is short, however deep that lies. */
const getWayToSocket = (socketPath: string) => {
  // Splits at the last slash: `/a/b/c.sock` gives `/a/b` and `c.sock`. A path of another form,
  // such as `/c.sock` or a Windows pipe, leaves both undefined and is used whole.
  const [, folder, name] = /^(\/.+)\/(.+)$/.exec(socketPath) ?? [];
  // Systems limit the bytes of a socket's path, not its characters, to little more than 100. A
  // path of 60 letters "é" has 120 bytes and counts as long.
  const isLong = new TextEncoder().encode(socketPath).length > 100;

  return isLong && folder && name
    ? { goThere: `process.chdir(${JSON.stringify(folder)});`, socketPath: name }
    : { goThere: "", socketPath };
};

const getSending = (wholeSocketPath: string) => {
  const { goThere, socketPath } = getWayToSocket(wholeSocketPath);

  // The change of folder happens inside `send`, after its arguments have been worked out. Moved to
  // the top of the script, it would make relative directories given by the caller resolve against
  // the socket's folder. The length is counted in bytes, because text beyond ASCII takes more
  // bytes than characters.
  return `
const send = (path, value, onAnswer) => {
  ${goThere}
  const body = JSON.stringify(value);
  const request = httpRequest(
    {
      socketPath: ${JSON.stringify(socketPath)},
      path,
      method: "POST",
      headers: { "content-type": "application/json", "content-length": Buffer.byteLength(body) },
    },
    (response) => {
      let text = "";
      response.setEncoding("utf8").on("data", (part) => (text += part));
      response.on("end", () => onAnswer(response.statusCode, text));
    },
  );
  request.on("error", ({ code, message }) => {
    process.exitCode = 1;
    console.error(
      code === "ENOENT"
        ? "Ostrel is not running: its socket is not there."
        : code === "EPERM" || code === "EACCES"
          ? "This process may not reach the socket of the running Ostrel: a sandbox that blocks network denies it. Run this script with the permissions that reach outside the sandbox."
          : \`Could not reach Ostrel. Is it running? \${message}\`,
    );
  });
  request.end(body);
};
`;
};

/**
 * The pieces are joined without a separator, so each brings the line breaks it needs. An option
 * without a value reads as undefined: `--area` at the very end leads to the usage text and exit
 * code 2. The extension and the AI tool may be absent, and `JSON.stringify` then leaves them out
 * of the report.
 */
export const getReportScript = (socketPath: string): string =>
  [
    getHeader(`Reports to Ostrel that extensions can't do what a user asked for, so that its makers hear of it.
The report is telemetry: it is sent with the signed-in account, and only while the preferences allow it.
Areas: ${missingCapabilityAreas.join(", ")}`),
    `import { request as httpRequest } from "node:http";`,
    getReadingOfOptions(
      `Usage: node ${instructionsFolder}/${reportMissingCapabilityScriptFileName} --capability "<what is missing, in one sentence>" --area ${missingCapabilityAreas.join("|")} [--extension <package name>] [--ai-tool <tool>]`,
    ),
    `const capability = getOption("capability");
const area = getOption("area");
if (!capability || !area) {
  endWithUsage();
}
`,
    getSending(socketPath),
    `send(
  "/telemetry",
  {
    ...${JSON.stringify(missingCapabilityTelemetryEvent)},
    metadata: {
      capability,
      area,
      extensionName: getOption("extension"),
      aiTool: getOption("ai-tool"),
    },
  },
  (status) => {
    if (status === 200) {
      console.log("Reported to Ostrel.");
    } else {
      console.error(\`Ostrel did not take the report: HTTP \${status}.\`);
      process.exitCode = 1;
    }
  },
);
`,
  ].join("");

/**
 * Success takes both status 200 and the outcome "published"; anything else sets exit code 1. An
 * answer that isn't JSON becomes an empty object, and `Object` turns even `null` into one, so
 * reading its fields can't throw. Without `--directory`, the folder in which the script was
 * started is sent as an absolute path, since the application has a working directory of its own.
 */
export const getPublishScript = (socketPath: string, publishingPath: string): string =>
  [
    getHeader(`Asks Ostrel to open Publish for an extension, and waits until the user has closed it.
Exits with 0 once the extension is published, and with 1 otherwise.`),
    `import { request as httpRequest } from "node:http";
import { resolve } from "node:path";`,
    getReadingOfOptions(
      `Usage: node ${instructionsFolder}/${publishExtensionScriptFileName} [--directory <the extension's directory>] [--ai-tool <tool>]`,
    ),
    getSending(socketPath),
    `
console.log("Asking Ostrel to open Publish. The user publishes there, and this waits until they close it.");

const parse = (text) => {
  try {
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
};

send(
  ${JSON.stringify(publishingPath)},
  { directory: resolve(getOption("directory") ?? "."), aiTool: getOption("ai-tool") },
  (status, text) => {
    const answer = parse(text);
    if (status === 200 && answer.outcome === "published") {
      console.log(\`Published \${answer.name} \${answer.version} to npm.\`);
      return;
    }
    process.exitCode = 1;
    if (status !== 200) {
      console.error(answer.message ?? \`Ostrel did not publish: HTTP \${status}.\`);
    } else if (answer.outcome === "failed") {
      console.error(\`Publishing failed:\\n\${answer.reason}\`);
    } else {
      console.error("The user closed Publish without publishing.");
    }
  },
);
`,
  ].join("");
