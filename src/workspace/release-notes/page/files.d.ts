/**
 * Lets TypeScript accept the import of a picture, which yields its address.
 */
declare module "*.png" {
  const address: string;
  export default address;
}
