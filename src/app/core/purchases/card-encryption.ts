/** The fields of a card that never leave the device in the clear. */
interface CardSecrets {
  cvv?: string;
  numberCard?: string;
  numcard?: string;
}

/** Encrypts a text with the back end's key (the Base64 body of an RSA public key); gives Base64. */
export async function encryptRsa(publicKey: string, text: string): Promise<string> {
  const { encrypt } = await import('./rsa');
  return encrypt(publicKey, text);
}

/**
 * Gives a new record with the card's secrets encrypted. The record given stays as it was, so that a second
 * try starts from the card again. Without a key it fails: nothing may be sent then.
 */
export async function encryptCardData<Card extends CardSecrets>(
  card: Card,
  publicKey: string | null | undefined,
): Promise<Card> {
  if (!publicKey) throw new Error('No key to encrypt the card with');
  const encrypted = { ...card };
  for (const field of ['cvv', 'numberCard', 'numcard'] as const) {
    const secret = card[field];
    if (secret) encrypted[field] = await encryptRsa(publicKey, secret);
  }
  return encrypted;
}
