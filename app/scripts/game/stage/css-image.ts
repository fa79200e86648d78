/** An address as a style value. What it holds can't end the value early. */
export const cssImage = (address: string): string =>
  address
    ? `url("${address.replace(/["\\\n\r\f]/g, (sign) => `\\${sign.charCodeAt(0).toString(16)} `)}")`
    : 'none';
