/** npm refuses the names of modules that Node.js has itself. */
const modulesOfNode =
  "assert buffer cluster console constants crypto dgram dns domain events fs http http2 https inspector module net os path process punycode querystring readline repl stream sys timers tls tty url util v8 vm wasi zlib".split(
    " ",
  );

/** Windows has no folders of these names. */
const devicesOfWindows = /^(?:aux|con|nul|prn|com\d|lpt\d)$/;

/** A name that npm takes, and that the folder and the code of an extension can have too. */
export const isExtensionName = (name: string): boolean =>
  /^[a-z][a-z\d]*(?:-[a-z\d]+)*$/.test(name) &&
  name.length <= 100 &&
  !modulesOfNode.includes(name) &&
  !devicesOfWindows.test(name);

export const whyNoExtensionName =
  'A name has lower-case letters, digits and single dashes between them, and begins with a letter: "my-extension". Words like "fs" and "con" mean something else already.';
