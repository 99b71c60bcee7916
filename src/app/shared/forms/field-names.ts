/** Labels of form fields, by the id of the field. They are used if the back end sends no label. */
export const fieldNames: Partial<Record<string, string>> = {
  address: 'Dirección',
  bankList: 'Banco',
  cvc: 'Código de seguridad',
  customerName: 'Nombre completo',
  customerType: 'Tipo de persona',
  documentNumber: 'Número de documento',
  documentType: 'Tipo de documento',
  email: 'Correo electrónico',
  fullname: 'Nombre completo',
  identificationNumber: 'Número de documento',
  name: 'Nombre completo',
  nameOnCard: 'Nombre en la tarjeta',
  nit: 'Número tributario',
  numberQuotas: 'Cuotas',
  phoneNo: 'Número de teléfono',
  phoneNumber: 'Número de celular',
};
