// Checks every second whether another browser tab has signed in, and then opens the app.
if (localStorage.getItem('IdToken')) location.replace('/');
else setTimeout(() => location.reload(), 1000);
