/**
 * A photo on our own server is known by its path: the server's name may change, such as with the step to https. Any
 * other address stays as it is.
 */
export const photoPath = (address: string) =>
  address.replace(/https?:\/\/[^/]+(\/files\/[\w-]+\.jpg)$/i, '$1')
