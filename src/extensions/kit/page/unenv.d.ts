/**
 * Types the default export of modules under `unenv/node/` as a bare object.
 */
declare module "unenv/node/*" {
  const moduleOfNode: object;
  export default moduleOfNode;
}
