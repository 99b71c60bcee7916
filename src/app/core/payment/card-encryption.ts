import { encrypt } from './rsa';

/** Fields of a card that never leave the device unencrypted. */
interface CardSecrets {
  cvv?: string;
  numberCard?: string;
  numcard?: string;
}

/**
 * Returns a copy of the card with its secret fields encrypted. The original stays unchanged, so that another attempt
 * can start from it. Throws if the public key is missing, because the card must not be sent unencrypted.
 */
export function encryptCardData<Card extends CardSecrets>(card: Card, publicKey: string | null | undefined): Card {
  if (!publicKey) throw new Error('No key to encrypt the card with');
  const encrypted = { ...card };
  for (const field of ['cvv', 'numberCard', 'numcard'] as const) {
    const secret = card[field];
    if (secret) encrypted[field] = encrypt(publicKey, secret);
  }
  return encrypted;
}
